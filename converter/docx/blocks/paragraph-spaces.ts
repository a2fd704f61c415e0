import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'

/** px above and below a paragraph */
export interface Spaces {
  readonly before: number
  readonly after: number
}

export const withoutSpaceAbove = (paragraph: ReadParagraph): ReadParagraph => ({
  ...paragraph,
  properties: { ...paragraph.properties, before: 0, autoBefore: false },
})

/** The parts of one paragraph, with the space above it on the first and that below it on the last. */
export function spaceParts(
  parts: readonly NodeJson[],
  { before, after }: Spaces,
  inherited: Spaces,
): readonly NodeJson[] {
  const last = parts.length - 1
  return parts.map((part, at) => {
    const spaces = { before: at === 0 ? before : 0, after: at === last ? after : 0 }
    return withSpaces(part, spaces, inherited)
  })
}

export function withSpaces(node: NodeJson, { before, after }: Spaces, inherited: Spaces): NodeJson {
  const attrs: AttrsJson<'paragraph'> = { ...node.attrs }
  setSpace(attrs, 'paddingTop', before, inherited.before)
  setSpace(attrs, 'paddingBottom', after, inherited.after)
  return { ...node, attrs }
}

/** Nodes name only what differs from what they inherit. */
export function setSpace(
  attrs: AttrsJson<'paragraph'>,
  key: 'paddingTop' | 'paddingBottom',
  space: number,
  inherited: number,
): void {
  if (space === inherited) delete attrs[key]
  else attrs[key] = round(space)
}
