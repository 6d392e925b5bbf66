import { userSignature } from '@/core/api'
import { answerSocket, forMembers } from '../frame'
import { signatureOf } from '../messaging/accounts'
import { acceptLine } from '../messaging/service'

forMembers(userSignature, (_, member) => ({ response_data: signatureOf(String(member.id)) }))

answerSocket('/socket/im', acceptLine)
