import { measuringContext } from '../measuring-context.ts'
import { namedCssFont } from './css-font.ts'
import { isAsWide, measureSample, trialSize } from './device-fonts.ts'

/** Hardly any two fonts have it equally wide. */
const letters = 'mmmmwwwlllii10'

/** Whether the device has a font of this name. True where that can't be found out. */
export function hasFont(name: string): boolean {
  if (!measuringContext()) return true
  // A font that is missing leaves the text as wide as the next one in the list makes it.
  const font = namedCssFont(trialSize, name)
  return ['monospace', 'serif'].some(next => {
    const width = measureSample(`${font}, ${next}`, letters)
    return !isAsWide(width, measureSample(`${trialSize}px ${next}`, letters))
  })
}
