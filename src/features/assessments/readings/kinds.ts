export interface Reading {
  /** The words under which its first page is shared. */
  invitation: string
  /** The button that orders it. */
  action: string
  /** A visitor is asked to sign in before anything is checked. */
  membersOnly?: boolean
  /** The points that its payment earns are shown afterwards. */
  showsPoints?: boolean
}

export const READINGS = {
  tarot: {
    invitation: '你的专属塔罗解读已就位，点击开启。',
    action: '开始匹配咨询师',
    showsPoints: true,
  },
  numberCodes: {
    invitation: '你的专属数字心理已就位，点击开启。',
    action: '深度解读',
  },
  handwriting: {
    invitation: '你的专属笔迹分析已就位，点击开启。',
    action: '匹配心理咨询师',
    membersOnly: true,
  },
  ohCards: {
    invitation: '你的专属OH解读已就位，点击开启。',
    action: '开始匹配咨询师',
  },
} satisfies Record<string, Reading>

export const NO_QUESTION = '请填写你的困惑'
