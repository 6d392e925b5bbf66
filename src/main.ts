import { start } from './app/start'
import { warmUp } from './app/warmUp'
import './ui/base.css'

// The start is a task of its own, as the first render is: joined to the loading of the modules, it would block a weak phone.
setTimeout(() => void warmUp(start('#app').fetchMap))
