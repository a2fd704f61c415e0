import type { Properties } from './properties.ts'

/** What a look says of one side, as in "fo:margin-left", or else of all of them: "fo:margin". */
export const sideOf = (look: Properties, name: string, side: string): string | undefined =>
  look.get(`${name}-${side}`) ?? look.get(name)
