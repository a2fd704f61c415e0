import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { choiceList, makeFormData, tickBox } from '../form-blank.ts'
import type { XmlElement } from '../xml/xml-element.ts'

const formSign = 0xffff_ffff

/** Describes a blank of a form as `w:ffData`; undefined for one whose answer is text, and for what links store here. */
export function readFormData(
  data: BinaryView,
  place: number,
  budget: ReadingBudget,
): XmlElement | undefined {
  // In front stand the length of the whole, and that of what comes before the blank itself.
  const form = data.part(place, data.u32(place)).from(data.u16(place + 4))
  if (form.u32(0) !== formSign) return undefined
  // The lowest two bits are the kind, and the next five the answer.
  const bits = form.u16(4)
  const kind = bits & 3
  if (kind !== tickBox && kind !== choiceList) return undefined
  // Two numbers follow, then the blank's name and, unless it is for text, what it was first.
  const name = 10
  const usual = name + 4 + form.u16(name) * 2
  return makeFormData({
    kind,
    answer: (bits >> 2) & 31,
    usual: form.u16(usual),
    entries: kind === choiceList ? readEntries(form, usual + 2, budget) : [],
  })
}

/** Texts between what a blank was first and the list of its entries: a format, two helps and two macros */
const textsBeforeEntries = 5

/** Every text has its length before it. Those outside of the list end with a zero, too. */
function readEntries(form: BinaryView, first: number, budget: ReadingBudget): string[] {
  let at = first
  for (let text = 0; text < textsBeforeEntries; text++) at += 4 + form.u16(at) * 2
  // A mark, the number of entries, and how many bytes each has beside its text: none here
  const count = form.u16(at + 2)
  // Thousands of blanks may name the same list.
  budget.addElements(count)
  const entries: string[] = []
  at += 6
  while (entries.length < count) {
    const length = form.u16(at)
    entries.push(form.text(at + 2, length))
    at += 2 + length * 2
  }
  return entries
}
