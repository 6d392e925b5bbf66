import { releases } from '@/features/help/update/api'
import { settings } from '@/platform/settings'
import { answer, app } from '@server/frame'
import { state } from '@server/world/state'

const PACKAGE = '/files/release/quarnivox.apk'

/** The installed version is the newest, until a test says otherwise. */
export const newest = state(() => ({
  edition: settings.version,
  content: '预约咨询的步骤更简单了\\n课程播放更流畅\\n解决了一些已知问题',
  url: PACKAGE,
  is_force: 0,
}))

answer(releases, () => {
  const { is_force, ...release } = newest()
  return { response_data: { lists: [release], is_force } }
})

app.get(PACKAGE, context =>
  context.text(`Quarnivox ${newest().edition}: a sample of the local server, not an installable package.\n`, 200, {
    'content-disposition': 'attachment',
  }),
)
