import type { RenderSlot } from './render-spec.ts'

/**
 * Names for the children of an element, in their order. Drawing them and finding one later go by the same list, so the
 * order is written in one place.
 */
export class DrawnParts<Name extends string> {
  readonly #names: readonly Name[]

  constructor(...names: readonly Name[]) {
    this.#names = names
  }

  /** Only the last part may be null: no element is drawn for it, and `find` counts elements. */
  draw(parts: Readonly<Record<Name, RenderSlot>>): RenderSlot[] {
    return this.#names.map(name => parts[name])
  }

  find(parent: Element | null | undefined, name: Name): Element | null {
    return parent?.children[this.#names.indexOf(name)] ?? null
  }
}
