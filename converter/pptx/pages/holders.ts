import { holderLevelCount, holderListId } from '#office/presentation/holder-list.ts'
import type { MarkJson, NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { readFigures } from '../../drawing/read-figures.ts'
import { localChild } from '../../xml/local-name.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { transformOfBox } from '../objects/transform.ts'
import { readText } from '../text/read-text-body.ts'
import { plainSpacing } from '../text/set-lines.ts'
import { completeShape } from './complete-shape.ts'
import type { PageContext } from './page-context.ts'
import { type HolderKind, holderKindOf, type Placeholder, placeholdersOn } from './placeholders.ts'

/**
 * The frames that a layout or master offers to slides. They aren't seen. Slides carry all that they inherit from
 * them, as office programs find the frame that a shape inherits from in more ways than the engine.
 */
export function holderNodes(context: PageContext): NodeJson[] {
  return placeholdersOn(context.page).flatMap(({ shape, placeholder }) => {
    const kind = holderKindOf(placeholder)
    return kind ? [holderNode(shape, placeholder, kind, context)] : []
  })
}

function holderNode(
  shape: XmlElement,
  placeholder: Placeholder,
  kind: HolderKind,
  { page, text }: PageContext,
): NodeJson {
  const whole = completeShape(shape, placeholder, page)
  const box = readFigures(whole, page.source, { depth: 0 })[0]?.box
  const isList = kind === 'body'
  // The engine has inner nodes for bodies and for titles only: all other kinds have those of a title.
  const inner = `${isList ? 'body' : 'title'}_${page.level}_holder` as const
  const paragraphs = Array.from({ length: isList ? holderLevelCount : 1 }, (_, level) =>
    emptyLine(level),
  )
  const styles = localChild(whole, 'txBody')?.children.filter(isNoParagraph) ?? []
  const body = { name: 'a:txBody', attributes: {}, children: [...styles, ...paragraphs] }
  const read = readText(body, text, {})
  const content = read.paragraphs.map(({ attrs }, level): NodeJson => {
    const place = isList && { listId: holderListId, listLevel: level }
    const textMarks = (attrs?.textMarks as readonly MarkJson[] | undefined)?.filter(isSaidByTexts)
    const spacing = plainSpacing(read.looks[level]!)
    return { type: 'holder_paragraph', attrs: { ...attrs, ...spacing, textMarks, ...place } }
  })
  return {
    type: `${kind}_${page.level}_holder`,
    attrs: {
      transform: box && transformOfBox(box),
      type_id: page.level === 'layout' ? placeholder.index : undefined,
    } satisfies SlideAttrsJson<'title_layout_holder'>,
    content: [{ type: `${inner}_shape`, content: [{ type: `${inner}_text_block`, content }] }],
  }
}

/**
 * Whether each text says for itself if it has the mark. Others, such as a gradient, stay away from holders: texts
 * that lack them couldn't say so, and would inherit them.
 */
const isSaidByTexts = ({ _ }: MarkJson): boolean =>
  ['font_size', 'font_family', 'strong', 'em', 'color'].includes(_)

const isNoParagraph = (child: XmlElement | string) =>
  typeof child !== 'string' && child.name !== 'a:p'

const emptyLine = (level: number): XmlElement => ({
  name: 'a:p',
  attributes: {},
  children: [{ name: 'a:pPr', attributes: { lvl: String(level) }, children: [] }],
})
