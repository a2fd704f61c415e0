import type { OdfStyles } from './odf-styles.ts'
import { overlay, type Properties } from './properties.ts'

/** Looks with what styles change of them. A long text has few different ones, so each is worked out once. */
export class LookOverlays {
  readonly #styles: OdfStyles
  /** by the look of the surroundings, then by the style that changes it */
  readonly #known = new WeakMap<Properties, Map<string, Properties>>()

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /** What a style says counts over the look of the text or shape around it. */
  over(look: Properties, family: 'paragraph' | 'text', style: string | undefined): Properties {
    if (!style) return look
    const looks = this.#known.get(look) ?? new Map<string, Properties>()
    this.#known.set(look, looks)
    const key = `${family} ${style}`
    const changed = looks.get(key) ?? overlay(look, this.#styles.changesOf(family, style))
    looks.set(key, changed)
    return changed
  }
}
