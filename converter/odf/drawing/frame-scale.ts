import type { Size } from '#common/size.ts'
import type { SeenArea } from './drawing-parts.ts'

/** How much larger a sheet or drawing is in its frame than in its own file. */
export interface FrameScale {
  readonly across: number
  readonly down: number
}

/** Sheets that are larger, or as many times smaller, come from damaged files. */
const largestScale = 10

export function scaleInFrame(seen: SeenArea, frame: Size): FrameScale {
  const scale = (length: number, inFile: number) =>
    inFile > 0 && length > 0
      ? Math.min(largestScale, Math.max(1 / largestScale, length / inFile))
      : 1
  return { across: scale(frame.width, seen.width), down: scale(frame.height, seen.height) }
}
