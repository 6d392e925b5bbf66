import { birthdayDiscount, birthdayFriends } from '@/features/account/friends/api'
import { forMembers } from '@server/frame'
import { birthdayOf, friendsWithBirthday } from '@server/world/money/buyers'

forMembers(birthdayFriends, (_, member) => ({
  data: friendsWithBirthday(member).map(({ id, nickname, head_img }) => ({ id, nickname, head_img, nochecked: true })),
}))

forMembers(birthdayDiscount, (_, member) => ({ data: birthdayOf(member) }))
