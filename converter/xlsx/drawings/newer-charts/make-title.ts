/*
 * Carries over a title with its words and their look, for charts and axes alike.
 */
import { makeElement } from '../../../xml/make-element.ts'
import { descendant, ownText, type XmlElement } from '../../../xml/xml-element.ts'
import { findTextLook, makeTextLook, renamed } from './text-look.ts'

/** The title of a newer chart or axis as a usual one. */
export function makeTitle(title: XmlElement | undefined): XmlElement | undefined {
  if (!title) return undefined
  const rich = descendant(title, 'cx:tx', 'cx:rich')
  const text = descendant(title, 'cx:tx', 'cx:txData', 'cx:v')
  const look = findTextLook(title)
  const words =
    text &&
    makeElement('a:p', {}, [
      makeElement('a:r', {}, [look, makeElement('a:t', {}, [ownText(text)])]),
    ])
  // Formatted text wins over plain text, which needs a paragraph and run built around it. With
  // neither, the title stays but has no words of its own.
  const body = rich ? renamed(rich, 'c:rich') : words && makeElement('c:rich', {}, [words])
  return makeElement('c:title', {}, [body && makeElement('c:tx', {}, [body]), makeTextLook(title)])
}
