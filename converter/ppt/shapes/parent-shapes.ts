import type { Shape } from '../../art/shape.ts'
import { option, ShapeOptions } from '../../art/shape-options.ts'
import { PICTURE_FRAME } from '../../drawing/vml/shape-numbers.ts'

const nothing = new ShapeOptions(new Map(), new Map())

/** The shapes of masters. Others take from them what they don't say themselves. */
export class ParentShapes {
  readonly #usual: ShapeOptions
  readonly #shapes = new Map<number, Shape>()
  readonly #whole = new Map<number, ShapeOptions>()

  /** `usual` holds for all shapes but the frames of pictures. */
  constructor(usual: ShapeOptions) {
    this.#usual = usual
  }

  add(shapes: readonly Shape[]): void {
    for (const shape of shapes) this.#shapes.set(shape.id, shape)
  }

  /** A shape with all that holds for it. */
  complete(shape: Shape): Shape {
    const parent = this.#shapes.get(shape.options.number(option.master) ?? 0)
    const usual = shape.preset === PICTURE_FRAME ? nothing : this.#usual
    return { ...shape, options: shape.options.over(parent ? this.#wholeOf(parent) : usual) }
  }

  #wholeOf(parent: Shape): ShapeOptions {
    let whole = this.#whole.get(parent.id)
    if (!whole) {
      // Before its own parent is asked: damaged files name each other in a circle.
      this.#whole.set(parent.id, parent.options)
      whole = this.complete(parent).options
      this.#whole.set(parent.id, whole)
    }
    return whole
  }
}
