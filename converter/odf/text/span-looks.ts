import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'

/** What letters look like in spans. A long text has few different ones, so each is worked out once. */
export class SpanLooks {
  readonly #styles: OdfStyles
  /** by the look of the text around a span, and the span's style */
  readonly #known = new WeakMap<Properties, Map<string | undefined, Properties>>()

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /** What a span's style says counts over what the text around it has. */
  over(look: Properties, style: string | undefined): Properties {
    const looks = this.#known.get(look) ?? new Map<string | undefined, Properties>()
    this.#known.set(look, looks)
    const changed = looks.get(style) ?? overlay(look, this.#styles.changesOf('text', style))
    looks.set(style, changed)
    return changed
  }
}
