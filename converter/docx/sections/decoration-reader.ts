import type { AttrsJson, NodeJson } from '../../document-json.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { ListMap } from '../numbering/list-map.ts'
import { StoryReader } from '../story-reader.ts'
import { FieldStack } from '../text/field-stack.ts'
import type { DecorationType } from './sections.ts'
import { readWatermark, type WatermarkJson } from './watermark.ts'

/** On a phone, with those around it. They show copies of headers and footers, which are laid out at once. */
const pagesInView = 8

/** Reads headers and footers, each from a part of its own. */
export class DecorationReader {
  readonly #source: DocxSource
  readonly #countHeadings: (level: number) => number
  readonly #relationships: Story['relationships']

  constructor(source: DocxSource, documentPart: string, countHeadings: (level: number) => number) {
    this.#source = source
    this.#countHeadings = countHeadings
    this.#relationships = source.package.relationshipsOf(documentPart)
    source.paint.startAnew(pagesInView)
  }

  has(id: string | undefined): boolean {
    return this.#find(id) !== undefined
  }

  /** The one that `id` leads to. `name` is what pages call it, `numberFormat` that of their numbers. */
  read(
    type: DecorationType,
    name: string,
    id: string | undefined,
    numberFormat: string | undefined,
  ): NodeJson {
    const found = this.#find(id)
    if (!found) return emptyDecoration(type, name)
    const { part, xml } = found
    const page = { ...this.#source.page, numberFormat }
    const source = { ...this.#source, page }
    const relationships = source.package.relationshipsOf(part)
    const lists = new ListMap(`${type}-${name}-`)
    const fields = new FieldStack()
    const story = { kind: type, relationships, lists, fields, countHeadings: this.#countHeadings }
    const frame: Frame = { width: page.contentWidth, depth: 0, isBody: false }
    source.paint.paintAnew()
    const content = new StoryReader(source, story).read(xml, frame)
    const attrs: AttrsJson = { type: name, text_distance: 0 }
    if (lists.json.size > 0) attrs.listMap = Object.fromEntries(lists.json)
    return { type, attrs, content }
  }

  /** That of the first of these headers which has one. */
  findWatermark(ids: Iterable<string>): WatermarkJson | undefined {
    for (const id of new Set(ids)) {
      const { package: file, images } = this.#source
      const found = this.#find(id)
      const watermark =
        found && readWatermark(found.xml, file.relationshipsOf(found.part), file, images)
      if (watermark) return watermark
    }
    return undefined
  }

  #find(id: string | undefined) {
    const part = id === undefined ? undefined : this.#relationships.get(id)?.target
    const xml = part === undefined ? undefined : this.#source.package.readXml(part)
    return part !== undefined && xml ? { part, xml } : undefined
  }
}

export function emptyDecoration(type: DecorationType, name: string): NodeJson {
  return { type, attrs: { type: name }, content: [{ type: 'paragraph' }] }
}
