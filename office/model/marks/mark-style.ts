import { parseCssLength } from '#common/css-units.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import type { KindName } from '../schema/kinds.ts'
import type { Mark } from './mark.ts'
import type { MarkSet } from './mark-set.ts'

export type StyleRecord = Record<string, string>

export interface MarkStyleOptions {
  /** names that the types of marks to leave out answer to */
  readonly ignoreMarks?: KindName | readonly KindName[]
}

/**
 * Makes CSS of a set of marks; nothing is set here. Super- and subscript shrink whatever font size the other marks give.
 */
export function setToStyle(marks: MarkSet, options: MarkStyleOptions = {}): StyleRecord {
  const style: StyleRecord = Object.create(null)
  const ignored = [options.ignoreMarks ?? []].flat()
  let script: Mark | undefined
  for (const mark of marks) {
    const css = mark.type.hasCss && mark.type.getCssStyle(mark)
    if (!css || ignored.some(name => mark.is(name))) continue
    if (mark.is('Script')) {
      // Superscript that is off takes nothing from subscript that is on.
      if (script && isOn(script) && !isOn(mark)) continue
      script = mark
    }
    for (const { type, key, value } of [css].flat()) {
      const before = type === 'append' ? style[key] : undefined
      style[key] = before ? joinValues(before, value) : value
    }
  }

  if (script && isOn(script)) {
    const size = fontSizeInPoints(script, style['font-size'])
    style['font-size'] = `${size * script.type.fontSizeRatio}pt`
  }
  return style
}

/** "none" beside another value would make the whole declaration invalid. */
function joinValues(a: string, b: string): string {
  if (b === 'none') return a
  return a === 'none' ? b : `${a} ${b}`
}

function isOn(mark: Mark): boolean {
  return mark.getAttrValue(mark.type.valueKey) === true
}

function fontSizeInPoints(mark: Mark, given: string | undefined): number {
  if (given) return parseCssLength(given, 'pt', usualFont.size)
  return Number(mark.schema.markType('font_size').getDefaultMark().getValue())
}
