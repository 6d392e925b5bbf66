import type { Site } from '../browser'

export * from '../browser'

/** Anew for each file of journeys: its server, its world and its phones (setup.ts). */
export const site = {} as Site
