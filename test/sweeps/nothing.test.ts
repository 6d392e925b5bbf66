import { sweep } from '../sweep'

sweep('empty')
sweep('bare')
