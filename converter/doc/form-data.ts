import type { BinaryView } from '../container/binary-view.ts'
import { property } from '../docx/embedded/word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'

const checkBox = 1
const choiceList = 2
/** The person hasn't answered yet. */
const unanswered = 25

/** Describes a blank of a form as `w:ffData`; undefined for one whose answer is text. */
export function readFormData(data: BinaryView, place: number): XmlElement | undefined {
  const form = data.part(place, data.u32(place)).from(data.u16(place + 4))
  const bits = form.u16(4)
  const answer = (bits >> 2) & 31
  // Two numbers follow, then the blank's name and, unless it is for text, what it was first.
  const name = 10
  const usual = name + 4 + form.u16(name) * 2
  switch (bits & 3) {
    case checkBox: {
      const isChecked = (answer === unanswered ? form.u16(usual) : answer) === 1
      const state = property('w:checked', isChecked ? 1 : 0)
      return makeElement('w:ffData', {}, [makeElement('w:checkBox', {}, [state])])
    }
    case choiceList: {
      const chosen = answer === unanswered ? form.u16(usual) : answer
      const entries = readEntries(form, usual + 2).map(text => property('w:listEntry', text))
      const list = makeElement('w:ddList', {}, [property('w:result', chosen), ...entries])
      return makeElement('w:ffData', {}, [list])
    }
    default:
      return undefined
  }
}

/** Behind four more texts (formats, help and macros) stands the list, which counts its entries. */
function readEntries(form: BinaryView, first: number): string[] {
  let at = first
  for (let text = 0; text < 5; text++) at += 4 + form.u16(at) * 2
  const count = form.u16(at + 2)
  const entries: string[] = []
  at += 6
  while (entries.length < count) {
    const length = form.u16(at)
    entries.push(form.text(at + 2, length))
    at += 2 + length * 2
  }
  return entries
}
