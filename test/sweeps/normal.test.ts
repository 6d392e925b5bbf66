import { sweep } from '../sweep'

sweep('normal')
sweep('normal', 'visitor')
