import { sweep } from '../sweep'

sweep('garbage')
sweep('offline')
