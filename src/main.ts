import { start } from './app/start'
import './ui/base.css'

void start('#app')
