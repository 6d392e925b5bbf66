/** A member deletes their account: they are found and sold nowhere any more. What others have bought of them stays theirs. */
import type { Member } from './members'

const farewells: ((member: Member) => void)[] = []
/** What then happens to one kind of record; call it when the file that keeps them loads. */
export const whenGone = (farewell: (member: Member) => void) => void farewells.push(farewell)
export const takeDown = (member: Member) => farewells.forEach(farewell => farewell(member))
