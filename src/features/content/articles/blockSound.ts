import { reactive, ref } from 'vue'
import { toast } from '@/platform/feedback'
import { createAudio } from '@/platform/media'
import { usePage } from '@/platform/pages'

/** The recordings of an article's blocks: one at a time is heard, and none once its page is left. */
export function useBlockSound() {
  const player = createAudio()
  /** The place of the block that is heard. */
  const playing = ref<number>()

  function silence() {
    playing.value = undefined
    player.stop()
  }
  player.on('ended', () => (playing.value = undefined))
  player.on('error', () => ((playing.value = undefined), toast('该音频暂不支持播放')))
  usePage().onHide(silence)

  function toggle(address: string, place: number) {
    if (playing.value === place) {
      playing.value = undefined
      return player.pause()
    }
    if (player.src !== address) player.src = address
    playing.value = place
    player.play()
  }
  return reactive({ playing, toggle, silence })
}
