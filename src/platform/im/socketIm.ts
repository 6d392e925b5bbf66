import { effectScope } from 'vue'
import { type LocalFile, localFile, randomId, releaseFile } from '../basics'
import { events } from '../events'
import { uploadFile } from '../upload'
import type { Operation, Operations } from './protocol'
import { roomEventOf } from './roomEvents'
import { createSession, loggedOut } from './session'
import type { Content, FileKind, Im, ImMessage, SendOptions, Target } from './types'

/** How many of the latest messages `find` knows: a live room never stops talking. */
const REMEMBERED = 2000

function fileContent(kind: FileKind, url: string, second = 0, snapshotUrl = ''): Content {
  if (kind === 'image')
    return { type: 'TIMImageElem', payload: { imageInfoArray: [url, url, url].map(imageUrl => ({ imageUrl })) } }
  if (kind === 'video') return { type: 'TIMVideoFileElem', payload: { videoUrl: url, snapshotUrl } }
  return { type: 'TIMSoundElem', payload: { remoteAudioUrl: url, second } }
}

async function uploadStill(film: LocalFile) {
  const still = await (await import('../media/stills')).stillOf(film)
  return still ? uploadFile(still, { kind: 'image' }) : ''
}

/** Messaging over one WebSocket, to the address in the settings. */
export function createSocketIm(tab?: string): Im {
  const { state, on, login, end, ask } = createSession(tab)
  const known = new Map<string, ImMessage>()
  /** By message, the files that are still to be sent. Until then the message shows a copy on this phone. */
  const uploads = new Map<string, { shown: LocalFile; content: () => Promise<Content> }>()

  function forgetUpload(id: string) {
    const upload = uploads.get(id)
    if (upload && uploads.delete(id)) releaseFile(upload.shown)
  }

  function remember(messages: ImMessage[]) {
    for (const message of messages) known.set(message.ID, message)
    for (const id of known.keys()) {
      if (known.size <= REMEMBERED) break
      known.delete(id)
    }
  }

  effectScope(true).run(() => {
    for (const event of ['received', 'sent', 'modified', 'revoked'] as const) on(event, remember)
    on('conversations', () => {
      if (!state.profile.userID) known.clear()
    })
  })
  events.on('member_left', () => [...uploads.keys()].forEach(forgetUpload))

  const draft = (to: Target, content: Content, o: SendOptions = {}): ImMessage => ({
    ...content,
    ID: randomId(),
    conversationID: to.type + to.id,
    conversationType: to.type,
    from: state.profile.userID,
    to: String(to.id),
    flow: 'out',
    time: Math.floor(Date.now() / 1000),
    nick: state.profile.nick,
    avatar: state.profile.avatar,
    nameCard: '',
    cloudCustomData: o.mark ?? '',
    isPeerRead: false,
    isRevoked: false,
    isDeleted: false,
    needReadReceipt: !!o.receipt,
    fleeting: o.fleeting,
  })

  async function send(message: ImMessage) {
    const upload = uploads.get(message.ID)
    const outgoing = upload ? { ...message, ...(await upload.content()) } : message
    // An upload can outlast its login, also one that began before messaging knew its sender.
    if ((message.from && message.from !== state.profile.userID) || (upload && !uploads.has(message.ID))) throw loggedOut()
    const sent = await ask('send', outgoing)
    forgetUpload(message.ID)
    remember([sent])
    return sent
  }

  const asking =
    <Name extends Operation>(operation: Name) =>
    (...args: Parameters<Operations[Name]>) =>
      ask(operation, ...args)

  return {
    get userId() {
      return state.profile.userID
    },
    get ready() {
      return state.ready
    },
    on,
    login,
    logout: async () => end(),

    text: (to, text, o) => draft(to, { type: 'TIMTextElem', payload: { text, atUserList: o?.mentions } }, o),
    custom: (to, { data, description = '', extension = '' }, o) =>
      draft(to, { type: 'TIMCustomElem', payload: { data, description, extension } }, o),
    file(to, kind, file, o = {}) {
      // A copy that is released once it is sent: whoever chose the file may go on showing it.
      const shown = localFile(new Blob([file.blob], { type: file.type }), file.name)
      const message = draft(to, fileContent(kind, shown.path, o.seconds), o)
      let url: string | undefined
      // A film without a still goes out all the same.
      const content = async () => {
        url ??= await uploadFile(file, { kind: kind === 'sound' ? 'audio' : kind, onProgress: o.onProgress })
        return fileContent(kind, url, o.seconds, kind === 'video' ? await uploadStill(file).catch(() => '') : '')
      }
      uploads.set(message.ID, { shown, content })
      return message
    },
    send,
    modify: asking('modify'),

    async history(...args) {
      const page = await ask('history', ...args)
      remember(page.messageList)
      return page
    },
    find: id => known.get(id),
    revoke: ({ ID }) => ask('revoke', ID),
    async remove({ ID }) {
      await ask('remove', ID)
      known.delete(ID)
    },
    markRead: asking('markRead'),
    sendReceipts: messages =>
      ask(
        'sendReceipts',
        messages.map(({ ID }) => ID),
      ),
    readers: ({ ID }, read) => ask('readers', ID, read),

    conversations: asking('conversations'),
    conversation: asking('conversation'),
    pin: asking('pin'),
    mute: asking('mute'),
    clear: asking('clear'),
    deleteConversation: asking('deleteConversation'),
    unread: () => state.unread,

    online: userId => ask('online', userId).catch(() => false),
    profiles: asking('profiles'),
    blocked: asking('blocked'),
    async updateProfile(change) {
      await ask('updateProfile', change)
      const { userID, nick, avatar } = state.profile
      if (userID) state.profile = { userID, nick: change.nick ?? nick, avatar: change.avatar ?? avatar }
    },

    groups: {
      create: asking('groups.create'),
      join: asking('groups.join'),
      quit: asking('groups.quit'),
      dismiss: asking('groups.dismiss'),
      profile: asking('groups.profile'),
      find: asking('groups.find'),
      update: asking('groups.update'),
      members: asking('groups.members'),
      add: asking('groups.add'),
      expel: asking('groups.expel'),
      requests: asking('groups.requests'),
      answer: asking('groups.answer'),
      onlineCount: asking('groups.onlineCount'),
      watch: (id, fn) =>
        on('received', messages => messages.flatMap(one => roomEventOf(one, id) ?? []).forEach(event => fn(event))),
    },
  }
}
