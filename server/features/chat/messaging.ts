import { userSignature } from '@/core/api'
import { answerSocket, forMembers } from '@server/frame'
import { signatureOf } from '@server/messaging/accounts'
import { acceptLine } from '@server/messaging/service'

forMembers(userSignature, (_, member) => ({ response_data: signatureOf(String(member.id)) }))

answerSocket('/socket/im', acceptLine)
