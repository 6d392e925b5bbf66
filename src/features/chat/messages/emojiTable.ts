/** An emoji is named by its character. A chunk of its own: `emoji.ts` loads it when the first one is to be drawn. */
import type { Component } from 'vue'
import AngryFace from '~icons/fluent-emoji-flat/angry-face'
import AnxiousFaceWithSweat from '~icons/fluent-emoji-flat/anxious-face-with-sweat'
import BeamingFaceWithSmilingEyes from '~icons/fluent-emoji-flat/beaming-face-with-smiling-eyes'
import BirthdayCake from '~icons/fluent-emoji-flat/birthday-cake'
import BrokenHeart from '~icons/fluent-emoji-flat/broken-heart'
import ClappingHands from '~icons/fluent-emoji-flat/clapping-hands'
import CrescentMoon from '~icons/fluent-emoji-flat/crescent-moon'
import CryingFace from '~icons/fluent-emoji-flat/crying-face'
import DisappointedFace from '~icons/fluent-emoji-flat/disappointed-face'
import FaceBlowingAKiss from '~icons/fluent-emoji-flat/face-blowing-a-kiss'
import FaceSavoringFood from '~icons/fluent-emoji-flat/face-savoring-food'
import FaceScreamingInFear from '~icons/fluent-emoji-flat/face-screaming-in-fear'
import FaceWithHandOverMouth from '~icons/fluent-emoji-flat/face-with-hand-over-mouth'
import FaceWithMedicalMask from '~icons/fluent-emoji-flat/face-with-medical-mask'
import FaceWithOpenMouth from '~icons/fluent-emoji-flat/face-with-open-mouth'
import FaceWithRollingEyes from '~icons/fluent-emoji-flat/face-with-rolling-eyes'
import FaceWithSteamFromNose from '~icons/fluent-emoji-flat/face-with-steam-from-nose'
import FaceWithTearsOfJoy from '~icons/fluent-emoji-flat/face-with-tears-of-joy'
import FaceWithoutMouth from '~icons/fluent-emoji-flat/face-without-mouth'
import Fire from '~icons/fluent-emoji-flat/fire'
import FlexedBiceps from '~icons/fluent-emoji-flat/flexed-biceps'
import FlushedFace from '~icons/fluent-emoji-flat/flushed-face'
import FoldedHands from '~icons/fluent-emoji-flat/folded-hands'
import FourLeafClover from '~icons/fluent-emoji-flat/four-leaf-clover'
import GrimacingFace from '~icons/fluent-emoji-flat/grimacing-face'
import GrinningFace from '~icons/fluent-emoji-flat/grinning-face'
import GrinningFaceWithSmilingEyes from '~icons/fluent-emoji-flat/grinning-face-with-smiling-eyes'
import GrinningFaceWithSweat from '~icons/fluent-emoji-flat/grinning-face-with-sweat'
import GrinningSquintingFace from '~icons/fluent-emoji-flat/grinning-squinting-face'
import Handshake from '~icons/fluent-emoji-flat/handshake'
import HotBeverage from '~icons/fluent-emoji-flat/hot-beverage'
import HuggingFace from '~icons/fluent-emoji-flat/hugging-face'
import HundredPoints from '~icons/fluent-emoji-flat/hundred-points'
import LoudlyCryingFace from '~icons/fluent-emoji-flat/loudly-crying-face'
import NeutralFace from '~icons/fluent-emoji-flat/neutral-face'
import OkHand from '~icons/fluent-emoji-flat/ok-hand'
import PartyPopper from '~icons/fluent-emoji-flat/party-popper'
import PartyingFace from '~icons/fluent-emoji-flat/partying-face'
import PensiveFace from '~icons/fluent-emoji-flat/pensive-face'
import PeopleHugging from '~icons/fluent-emoji-flat/people-hugging'
import PerseveringFace from '~icons/fluent-emoji-flat/persevering-face'
import PleadingFace from '~icons/fluent-emoji-flat/pleading-face'
import Rainbow from '~icons/fluent-emoji-flat/rainbow'
import RedHeart from '~icons/fluent-emoji-flat/red-heart'
import RelievedFace from '~icons/fluent-emoji-flat/relieved-face'
import Rose from '~icons/fluent-emoji-flat/rose'
import SleepingFace from '~icons/fluent-emoji-flat/sleeping-face'
import SlightlySmilingFace from '~icons/fluent-emoji-flat/slightly-smiling-face'
import SmilingFaceWithHalo from '~icons/fluent-emoji-flat/smiling-face-with-halo'
import SmilingFaceWithHeartEyes from '~icons/fluent-emoji-flat/smiling-face-with-heart-eyes'
import SmilingFaceWithHearts from '~icons/fluent-emoji-flat/smiling-face-with-hearts'
import SmilingFaceWithSmilingEyes from '~icons/fluent-emoji-flat/smiling-face-with-smiling-eyes'
import Sparkles from '~icons/fluent-emoji-flat/sparkles'
import Star from '~icons/fluent-emoji-flat/star'
import Sun from '~icons/fluent-emoji-flat/sun'
import Sunflower from '~icons/fluent-emoji-flat/sunflower'
import ThinkingFace from '~icons/fluent-emoji-flat/thinking-face'
import ThumbsUp from '~icons/fluent-emoji-flat/thumbs-up'
import WavingHand from '~icons/fluent-emoji-flat/waving-hand'
import WearyFace from '~icons/fluent-emoji-flat/weary-face'
import WinkingFace from '~icons/fluent-emoji-flat/winking-face'
import WorriedFace from '~icons/fluent-emoji-flat/worried-face'
import WrappedGift from '~icons/fluent-emoji-flat/wrapped-gift'
import YawningFace from '~icons/fluent-emoji-flat/yawning-face'

export const emojiTable: Record<string, Component> = {
  '😀': GrinningFace,
  '😄': GrinningFaceWithSmilingEyes,
  '😁': BeamingFaceWithSmilingEyes,
  '😆': GrinningSquintingFace,
  '😂': FaceWithTearsOfJoy,
  '🙂': SlightlySmilingFace,
  '😊': SmilingFaceWithSmilingEyes,
  '😇': SmilingFaceWithHalo,
  '😉': WinkingFace,
  '😌': RelievedFace,
  '😍': SmilingFaceWithHeartEyes,
  '🥰': SmilingFaceWithHearts,
  '😘': FaceBlowingAKiss,
  '😋': FaceSavoringFood,
  '🤗': HuggingFace,
  '🤭': FaceWithHandOverMouth,
  '🤔': ThinkingFace,
  '😐': NeutralFace,
  '😶': FaceWithoutMouth,
  '🙄': FaceWithRollingEyes,
  '😅': GrinningFaceWithSweat,
  '😬': GrimacingFace,
  '😮': FaceWithOpenMouth,
  '😳': FlushedFace,
  '🥺': PleadingFace,
  '😔': PensiveFace,
  '😞': DisappointedFace,
  '😟': WorriedFace,
  '😣': PerseveringFace,
  '😩': WearyFace,
  '😢': CryingFace,
  '😭': LoudlyCryingFace,
  '😰': AnxiousFaceWithSweat,
  '😱': FaceScreamingInFear,
  '😤': FaceWithSteamFromNose,
  '😠': AngryFace,
  '😴': SleepingFace,
  '🥱': YawningFace,
  '😷': FaceWithMedicalMask,
  '🥳': PartyingFace,
  '👍': ThumbsUp,
  '👌': OkHand,
  '👏': ClappingHands,
  '🙏': FoldedHands,
  '💪': FlexedBiceps,
  '🤝': Handshake,
  '👋': WavingHand,
  '🫂': PeopleHugging,
  '❤️': RedHeart,
  '💔': BrokenHeart,
  '🌹': Rose,
  '🌻': Sunflower,
  '🍀': FourLeafClover,
  '☀️': Sun,
  '🌙': CrescentMoon,
  '⭐': Star,
  '🌈': Rainbow,
  '☕': HotBeverage,
  '🎂': BirthdayCake,
  '🎁': WrappedGift,
  '🎉': PartyPopper,
  '✨': Sparkles,
  '🔥': Fire,
  '💯': HundredPoints,
}
