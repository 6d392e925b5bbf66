import { start } from './app/start'
import { warmUp } from './app/warmUp'
import './ui/base.css'

void warmUp(start('#app').fetchMap)
