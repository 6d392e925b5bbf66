import { birthdayDiscount, birthdayFriends } from '@/features/account/friends/api'
import { forMembers } from '@server/frame'
import { BIRTHDAY_RATE, friendsWithBirthday, hasBirthday } from '@server/world/buyers'

forMembers(birthdayFriends, (_, member) => ({
  data: friendsWithBirthday(member).map(({ id, nickname, head_img }) => ({ id, nickname, head_img, nochecked: true })),
}))

forMembers(birthdayDiscount, (_, member) => ({
  data: {
    is_birthday: Number(hasBirthday(member)),
    is_birthday_friend: Number(friendsWithBirthday(member).length > 0),
    rebate: [{ value: BIRTHDAY_RATE }],
  },
}))
