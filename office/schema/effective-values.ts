import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'

/** A copy may say how a node looks here, whatever styles and lists there are where it is put. */
export function wantsEffectiveValues(options: JsonConversionOptions): boolean {
  return options.target === 'clipboard' && options.useComputedStyle === true
}
