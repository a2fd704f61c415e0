import { matches, type StyledPlace } from './selectors.ts'
import type { StyleRule, StyleSheet } from './style-sheet.ts'

/**
 * A step is to compare a selector with an element, or to give that so many letters of a style. Large drawings of ordinary
 * programs take a million.
 */
const mostSteps = 5_000_000
const lettersOfStep = 10

/** Finds the rules of a style sheet for each element. Throws once all of them together take too long. */
export class MatchingRules {
  readonly #sheet: StyleSheet
  #stepCount = 0

  constructor(sheet: StyleSheet) {
    this.#sheet = sheet
  }

  /** The one that counts most is the last. */
  find(place: StyledPlace): StyleRule[] {
    const { element, classes } = place
    if (this.#sheet.isEmpty) return []
    const keys = [`#${element.attributes.get('id')}`, ...Array.from(classes, one => `.${one}`)]
    const found: StyleRule[] = []
    for (const key of [...keys, element.name, '*']) {
      const rules = this.#sheet.rulesFor(key)
      this.#stepCount += rules.length
      for (const rule of rules) {
        if (!matches(rule.selector, place)) continue
        found.push(rule)
        this.#stepCount += rule.length / lettersOfStep
      }
      if (this.#stepCount > mostSteps) {
        throw new Error('The style sheets of the drawing are too long.')
      }
    }
    return found.sort(
      (one, other) =>
        one.selector.specificity - other.selector.specificity || one.order - other.order,
    )
  }
}
