import type { Permission } from '@/platform/permissions'

const row = (permission: Permission, info: string, subject: string, content: string) => ({
  permission,
  /** Its short name in the settings question. */
  info,
  title: `Quarnivox对${subject}权限申请说明`,
  content,
})
const forReminders = '便于您使用该功能预约直播，取消直播提醒等场景下使用'

/** Why the app wants each permission, by Android's name for it. */
export const authList = {
  WRITE_EXTERNAL_STORAGE: row(
    'album',
    '存储空间/照片权限',
    '存储空间/照片',
    '便于您使用该功能上传您的照片/图片/视频及用于更换头像、登录、意见反馈、保存相册、发布商品/分享、下载与客服沟通等场景中读取和写入相册和文件内容。',
  ),
  ACCESS_FINE_LOCATION: row('location', '地理位置', '地理位置', '便于应用程序可以提供基于位置的服务、定位导航、附近搜索等功能。'),
  CAMERA: row(
    'camera',
    '相机/摄像头',
    '相机/摄像头',
    '便于您使用该功能拍照上传您的照片/视频及用于更换头像、意见反馈、保存相册、发布商品/动态、下载与客服沟通等场景中使用',
  ),
  RECORD_AUDIO: row('microphone', '麦克风', '麦克风', '便于您使用该功能进行录音、语音通话、发布语音、与客服语音沟通等场景中使用'),
  CALL_PHONE: row('phone', '拨打电话', '拨打/管理电话', '便于您使用该功能联系咨询师、或客服、业务经理与联系等场景下使用'),
  READ_CALENDAR: row('calendar', '读取日历/日程', '读取日历/日程', forReminders),
  WRITE_CALENDAR: row('calendar', '写入日历/日程', '写入日历/日程', forReminders),
  READ_PHONE_STATE: row(
    'device',
    '设备信息',
    '设备信息',
    '读取设备通话状态和识别码，识别设备ID，保证运营商网络免流服务，用于完成音视频、信息展示、账号登录、安全保障等主要功能',
  ),
  INSTALL_PACKAGES: row(
    'device',
    '安装应用',
    '安装应用',
    '此权限允许应用安装、卸载和更新应用的APK文件，用于更新安装Quarnivox功能',
  ),
}

export type PermissionKey = keyof typeof authList
