/** A member deletes their account: nobody finds them or buys from them any more. What others have bought of them stays theirs. */
import type { Member } from './members'

const farewells: ((member: Member) => void)[] = []
/** Registers what happens to one kind of record when a member leaves; call it when the file that keeps them loads. */
export const whenGone = (farewell: (member: Member) => void) => void farewells.push(farewell)
export const takeDown = (member: Member) => farewells.forEach(farewell => farewell(member))
