import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import type { RenderOptions } from '../schema/render-options.ts'

/** Whether what is written leaves out which comments speak of it. On the clipboard that is usual. */
export function leavesTrackings({
  target,
  preserveTrackings,
}: JsonConversionOptions | RenderOptions): boolean {
  return target === 'clipboard' && !preserveTrackings
}
