/** What can be done with an advert in the list. */
export const Step = { resume: 2, pause: 3, withdraw: 4, edit: 5 } as const
