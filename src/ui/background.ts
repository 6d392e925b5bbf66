/** Lies behind an element: the style for a picture whose address comes from a server. */
export const background = (address?: string) => (address ? { backgroundImage: `url(${JSON.stringify(address)})` } : undefined)
