import IconRobot from '~icons/mingcute/android-2-line'
import IconLoud from '~icons/mingcute/announcement-line'
import IconChild from '~icons/mingcute/baby-line'
import IconHall from '~icons/mingcute/bank-line'
import IconBeast from '~icons/mingcute/bear-line'
import IconUncle from '~icons/mingcute/beard-line'
import IconBell from '~icons/mingcute/bell-ringing-line'
import IconDrum from '~icons/mingcute/drum-line'
import IconAbroad from '~icons/mingcute/earth-2-line'
import IconCold from '~icons/mingcute/face-mask-line'
import IconGirl from '~icons/mingcute/female-line'
import IconNone from '~icons/mingcute/forbid-circle-line'
import IconGhost from '~icons/mingcute/ghost-line'
import IconGuitar from '~icons/mingcute/guitar-line'
import IconRoom from '~icons/mingcute/home-3-line'
import IconCurrent from '~icons/mingcute/lightning-line'
import IconMagnet from '~icons/mingcute/magnet-line'
import IconMicrophone from '~icons/mingcute/microphone-line'
import IconPig from '~icons/mingcute/pig-line'

/** An effect's value is its place in the list. */
export const SOUNDS = [
  {
    heading: '混响效果',
    key: 'reverb',
    effects: [
      ['无', IconNone],
      ['KTV', IconMicrophone],
      ['小房间', IconRoom],
      ['大会堂', IconHall],
      ['低沉', IconDrum],
      ['洪亮', IconLoud],
      ['金属声', IconBell],
      ['磁性', IconMagnet],
    ],
  },
  {
    heading: '变声效果',
    key: 'voice',
    effects: [
      ['无', IconNone],
      ['熊孩子', IconChild],
      ['萝莉', IconGirl],
      ['大叔', IconUncle],
      ['重金属', IconGuitar],
      ['感冒', IconCold],
      ['外国人', IconAbroad],
      ['困兽', IconBeast],
      ['死肥仔', IconPig],
      ['强电流', IconCurrent],
      ['重机械', IconRobot],
      ['空灵', IconGhost],
    ],
  },
] as const
