import { showOpenSigns } from '../fonts/open-signs.ts'

/** The sign of a list, as every device has it */
export const signOf = (sign: string | undefined): string | undefined => sign && showOpenSigns(sign)
