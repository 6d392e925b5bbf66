import { reactive } from 'vue'
import { toast } from '@/platform/feedback'
import { createAudio } from '@/platform/media'
import { usePage } from '@/platform/pages'

/** One player for all voice messages of a chat. `playing` is the `ID` of the one that sounds. */
export function useVoicePlayer() {
  const audio = createAudio()
  const player = reactive({ playing: '', toggle, stop })

  function stop() {
    audio.stop()
    player.playing = ''
  }

  function toggle(id: string, address: string) {
    const wasPlaying = player.playing === id
    stop()
    if (wasPlaying) return
    player.playing = id
    audio.src = address
    audio.play()
  }

  audio.on('ended', stop)
  audio.on('error', () => {
    player.playing = ''
    void toast('该音频暂不支持播放')
  })
  usePage().onHide(stop)
  return player
}
