import { sweep } from '../sweep'

sweep('normal')
