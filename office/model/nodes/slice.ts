import type { AttrValues } from '../attrs/attr-values.ts'
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import type { MixinBase } from '../mixins/mixin-base.ts'
import type { Schema } from '../schema/schema.ts'
import { ContentMixin } from './content-mixin.ts'
import { Fragment, type NodesLike } from './fragment.ts'
import type { WalkMembers } from './installed-members.ts'
import type { Node } from './node.ts'
import type { NodeJson, SliceJson } from './node-json.ts'

const SliceBase = ContentMixin(class {})

/** Content cut out of a tree: the nodes at its two ends may be open, their other part left behind. */
export class Slice extends (SliceBase as typeof SliceBase & MixinBase<WalkMembers<Slice>>) {
  static readonly empty = new Slice()

  readonly content: Fragment
  /** how many levels the content is open at its start */
  readonly openLeft: number
  readonly openRight: number
  /** the node whose content was cut; null for other content, and once something was inserted or removed */
  readonly possibleParent: Node | null
  /** document attributes about the content, such as sections of pages: what undoes a deletion brings them back */
  readonly places: AttrValues | undefined

  constructor(
    content?: NodesLike,
    openLeft = 0,
    openRight = 0,
    possibleParent: Node | null = null,
    places?: AttrValues,
  ) {
    super()
    this.content = Fragment.from(content)
    this.openLeft = openLeft
    this.openRight = openRight
    this.possibleParent = possibleParent
    this.places = places
  }

  static from(
    content?: Slice | NodesLike,
    openLeft = 0,
    openRight = 0,
    possibleParent?: Node | null,
  ): Slice {
    if (!content) return Slice.empty
    if (content instanceof Slice) return content
    return new Slice(content, openLeft, openRight, possibleParent)
  }

  static fromJSON(schema: Schema, json?: SliceJson | null): Slice {
    if (!json) return Slice.empty
    const { content, openLeft, openRight, places } = json
    return new Slice(schema.nodesFromJSON(content), openLeft ?? 0, openRight ?? 0, null, places)
  }

  static jsonFrom(json?: SliceJson | NodeJson | readonly NodeJson[] | null): SliceJson {
    if (isSliceJson(json)) return json
    const content = Fragment.jsonFrom(json)
    return { content: content.length > 0 ? content : null, openLeft: 0, openRight: 0 }
  }

  /** The positions that the slice takes up where it is inserted. */
  get size(): number {
    return this.content.size - this.openLeft - this.openRight
  }

  override getContent(): readonly Node[] {
    return this.content.content
  }

  override getContentSize(): number {
    return this.content.size
  }

  /** Positions count in the slice's own size. Content expressions aren't checked. */
  insertAt(pos: number, fragment: Fragment): Slice {
    return this.#withContent(insertInto(this.content, pos + this.openLeft, fragment))
  }

  /** Both ends have to lie in the content of the same node, else it throws. */
  removeBetween(from: number, to: number): Slice {
    if (from === to) return this
    return this.#withContent(removeRange(this.content, from + this.openLeft, to + this.openLeft))
  }

  /** The parent and the places were those of the content as it was cut. */
  #withContent(content: Fragment): Slice {
    return new Slice(content, this.openLeft, this.openRight)
  }

  /** Without places, this is the slice itself, with those that it has. */
  withPlaces(places: AttrValues | undefined): Slice {
    const { content, openLeft, openRight, possibleParent } = this
    return places ? new Slice(content, openLeft, openRight, possibleParent, places) : this
  }

  deepCopy(options?: JsonConversionOptions): Slice {
    const first = this.firstChild
    return first ? Slice.fromJSON(first.schema, this.toJSON(options)) : this
  }

  toJSON(options?: JsonConversionOptions): SliceJson | null {
    if (this.content.size === 0) return null
    return {
      content: this.content.toJSON(options),
      openLeft: this.openLeft,
      openRight: this.openRight,
      ...(this.places && { places: this.places }),
    }
  }

  override toString(): string {
    return `${this.content}(${this.openLeft},${this.openRight})`
  }
}

/** Slices are told from nodes and lists by `openLeft`, which `toJSON` always writes. */
function isSliceJson(json: object | null | undefined): json is SliceJson {
  return json != null && 'openLeft' in json
}

function insertInto(content: Fragment, pos: number, inserted: Fragment): Fragment {
  const { index, offset } = content.findIndex(pos)
  const child = content.maybeChild(index)
  if (!child || offset === pos || child.isText) {
    return content.cut(0, pos).append(inserted, content.cut(pos))
  }
  const inner = insertInto(child.content, pos - offset - 1, inserted)
  return content.replaceChild(index, child.copy(inner))
}

function removeRange(content: Fragment, from: number, to: number): Fragment {
  const { index, offset } = content.findIndex(from)
  const child = content.maybeChild(index)
  const { index: endIndex, offset: endOffset } = content.findIndex(to)
  const endChild = content.maybeChild(endIndex)
  const endsInside = endChild !== null && endOffset < to && !endChild.isText

  if (!child || offset === from || child.isText) {
    if (endsInside) refuseRange(from, to)
    return content.cut(0, from).append(content.cut(to))
  }
  if (!endsInside || endIndex !== index) refuseRange(from, to)
  const inner = removeRange(child.content, from - offset - 1, to - offset - 1)
  return content.replaceChild(index, child.copy(inner))
}

function refuseRange(from: number, to: number): never {
  throw new RangeError(`Removing non-flat range [${from}, ${to}].`)
}
