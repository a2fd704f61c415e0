import type { Properties } from './properties.ts'

/** Most fonts have only one of the two ways to be slanted, and browsers draw that for both. */
export const isSlanted = (look: Properties): boolean =>
  /italic|oblique/.test(look.get('fo:font-style') ?? '')
