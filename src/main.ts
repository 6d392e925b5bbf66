import { start } from './app/start'
import { warmUp } from './app/warmUp'
import './ui/base.css'

// A task of its own, as the first render is: together with the modules' own start they would hold a weak phone up.
setTimeout(() => void warmUp(start('#app').fetchMap))
