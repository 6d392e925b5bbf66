import { sweep } from '../sweep'

sweep('normal', 'visitor')
