import type { RenderSlot } from './render-spec.ts'

/**
 * The children of an element by name. Who draws them and who looks for one later go by the same list, so that their order
 * is said once.
 */
export class DrawnParts<Name extends string> {
  readonly #names: readonly Name[]

  /** in their order */
  constructor(...names: readonly Name[]) {
    this.#names = names
  }

  draw(parts: Readonly<Record<Name, RenderSlot>>): RenderSlot[] {
    return this.#names.map(name => parts[name])
  }

  find(parent: Element | null | undefined, name: Name): Element | null {
    return parent?.children[this.#names.indexOf(name)] ?? null
  }
}
