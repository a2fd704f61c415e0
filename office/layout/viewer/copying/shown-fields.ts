/*
 * Puts the text that field elements show in place of the text that the document holds for them.
 * The elements' data attributes become keys to their text, and a recursive walk looks up the
 * `PageField` mark of each text node under a key built the same way. Whatever has no match comes
 * back as the very same object, which is how each level knows whether to rebuild its parent.
 */
import type { Fragment } from '#office/model/nodes/fragment.ts'
import { isText } from '#office/model/nodes/is-text.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextNode } from '#office/model/nodes/text-node.ts'

/** The document's `content` with the numbers that the page shows in these fields. */
export function withShownFields(content: Fragment, fields: Iterable<HTMLElement>): Fragment {
  const shown = new Map<string, string>()
  for (const field of fields) {
    const { pageField, numberFormat, numberSigns, pageTarget, lastSign, onlySign } = field.dataset
    // An absent data attribute is undefined, while a mark may hold null or an empty string:
    // `keyOf` makes them all null, so that the keys still match.
    const key = keyOf({
      value: pageField,
      format: numberFormat,
      signs: numberSigns,
      target: pageTarget,
      lastSign,
      onlySign,
    })
    // Elements without text are passed over, and of several with one key the last wins.
    if (field.textContent) shown.set(key, field.textContent)
  }
  return shown.size > 0 ? writeFields(content, shown) : content
}

function writeFields(content: Fragment, shown: ReadonlyMap<string, string>): Fragment {
  let isChanged = false
  const changed = content.map(node => {
    const written = isText(node) ? writeField(node, shown) : writeInside(node, shown)
    // `written` is computed before this, so nodes after the first change are still visited.
    isChanged ||= written !== node
    return written
  })
  return isChanged ? changed : content
}

function writeInside(node: Node, shown: ReadonlyMap<string, string>): Node {
  const content = writeFields(node.content, shown)
  return content === node.content ? node : node.duplicateWithContent(content)
}

function writeField(node: TextNode, shown: ReadonlyMap<string, string>): Node {
  const field = node.marks.find(mark => mark.is('PageField'))
  if (!field) return node
  const { value, format, signs, target, lastSign, onlySign } = field.attrs
  const text = shown.get(keyOf({ value, format, signs, target, lastSign, onlySign }))
  return text ? node.duplicateWithText(text) : node
}

/** The attributes of a `PageField` mark, which the field's element repeats as data. */
type FieldAttrs = Readonly<
  Record<'value' | 'format' | 'signs' | 'target' | 'lastSign' | 'onlySign', unknown>
>

/** Two fields that are alike show the same on one page. */
const keyOf = ({ value, format, signs, target, lastSign, onlySign }: FieldAttrs): string =>
  JSON.stringify(
    [value, format, signs, target, lastSign, onlySign].map(attribute => attribute || null),
  )
