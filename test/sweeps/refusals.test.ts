import { sweep } from '../sweep'

sweep('refused')
sweep('loggedOut')
