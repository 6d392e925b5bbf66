import { device } from './device'
import { testSheet } from './feedback'
import { http } from './http'

const LEFT = 1003
const POOR_NETWORK = 2002
const results = {
  验证通过: 1000,
  不是本人: 2006,
  服务出错: 1001,
  中途退出: LEFT,
  网络不佳: POOR_NETWORK,
  设备时间有误: 2003,
  其他原因未通过: 2001,
}

export const face = {
  /** What the server passes on to the face service when it asks for a check. */
  meta: async () => JSON.stringify({ deviceType: device.platform, appVersion: device.version }),

  /** 1000 passed, 1001 service error, 1003 left, 2002 poor network, 2003 wrong clock, 2006 another face. */
  async verify(certifyId: string) {
    const retCode = (await testSheet('人脸识别', results)) ?? LEFT
    // The server believes the face service, never the app.
    const told = await http.send({ url: '/local/face', form: { certifyId, retCode } }).catch(() => undefined)
    return told ? retCode : POOR_NETWORK
  },
}
