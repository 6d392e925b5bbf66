/** The colour of the mask behind the home tab's notice boxes. */
export const SHADE = 'rgba(0, 0, 0, 0.6)'
