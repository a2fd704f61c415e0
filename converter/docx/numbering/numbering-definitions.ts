import { clamp } from 'es-toolkit'
import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import type { Theme } from '../../drawing/theme.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'
import type { Palette } from '../styles/palette.ts'
import type { NumberingReference } from '../styles/paragraph-properties.ts'
import type { StyleSheet } from '../styles/style-sheet.ts'
import { levelCount } from '../text-limits.ts'
import { type LevelSource, type NumberingLevel, readLevel } from './numbering-level.ts'

/** How many lists in a row may leave their levels to the next one. In damaged files they lead in a circle. */
const mostLinks = 10

export interface NumberingDefinition {
  readonly id: string
  /** Definitions of one family count on together. */
  readonly family: string
  /** Equal for definitions whose levels look the same. */
  readonly look: string
  readonly levels: readonly NumberingLevel[]
  /** The number with which each level begins in this list: the level's own `start`, or another one. */
  readonly starts: readonly number[]
  /** The levels that begin anew when this definition is used for the first time. */
  readonly restarts: readonly number[]
}

/** The lists that paragraphs and styles refer to. */
export class NumberingDefinitions {
  readonly #look: LevelSource
  readonly #styles: StyleSheet
  readonly #families = new Map<string, XmlElement>()
  readonly #instances = new Map<string, XmlElement>()
  readonly #definitions = new Map<string, NumberingDefinition | undefined>()

  /** `pictures` are those that lists have as bullets, by id. */
  constructor(
    root: XmlElement | undefined,
    styles: StyleSheet,
    palette: Palette,
    theme: Theme,
    pictures: ReadonlyMap<string, string>,
  ) {
    this.#styles = styles
    this.#look = { palette, theme, pictures }
    for (const family of childrenNamed(root, 'w:abstractNum')) {
      this.#families.set(family.attributes['w:abstractNumId'] ?? '', family)
    }
    for (const instance of childrenNamed(root, 'w:num')) {
      this.#instances.set(instance.attributes['w:numId'] ?? '', instance)
    }
  }

  find(id: string | undefined): NumberingDefinition | undefined {
    // 0 takes the numbering away that a style gives.
    if (id === undefined || id === '0') return undefined
    if (!this.#definitions.has(id)) this.#definitions.set(id, this.#read(id))
    return this.#definitions.get(id)
  }

  /** The level that a reference means; in a style it is the one that names the style. */
  levelOf(
    reference: NumberingReference | undefined,
    styleId: string | undefined,
  ): { definition: NumberingDefinition; index: number; level: NumberingLevel } | undefined {
    const definition = this.find(reference?.id)
    if (!definition) return undefined
    const linked = styleId ? definition.levels.findIndex(level => level.styleId === styleId) : -1
    const index = reference?.level ?? Math.max(linked, 0)
    const level = definition.levels[index]
    return level && { definition, index, level }
  }

  #read(id: string): NumberingDefinition | undefined {
    const instance = this.#instances.get(id)
    const family = this.#familyOf(instance)
    if (!instance || !family) return undefined
    const familyLevels = new Map<number, XmlElement>()
    for (const level of childrenNamed(family.element, 'w:lvl')) addLevel(familyLevels, level)
    const levels = new Map(familyLevels)
    const restarts = new Map<number, number>()
    let hasOwnLook = false
    for (const override of childrenNamed(instance, 'w:lvlOverride')) {
      const index = wholeNumber(override.attributes['w:ilvl']) ?? -1
      const level = childElement(override, 'w:lvl')
      if (level) {
        levels.set(index, level)
        hasOwnLook = true
      }
      const start = wholeNumber(propertyValue(override, 'w:startOverride'))
      if (start !== undefined) restarts.set(index, start)
    }
    const read = Array.from({ length: levelCount }, (_, index) =>
      readLevel(levels.get(index), familyLevels.get(index), this.#look),
    )
    return {
      id,
      family: family.id,
      look: hasOwnLook ? `n${id}` : `f${family.id}`,
      levels: read,
      starts: read.map(({ start }, index) => clamp(restarts.get(index) ?? start, 0, maxStart)),
      restarts: [...restarts.keys()].filter(index => index >= 0 && index < levelCount),
    }
  }

  /** A family may leave its levels to a numbering style, which refers to another list. */
  #familyOf(instance: XmlElement | undefined): { id: string; element: XmlElement } | undefined {
    let current = instance
    for (let steps = 0; current && steps < mostLinks; steps++) {
      const id = propertyValue(current, 'w:abstractNumId') ?? ''
      const element = this.#families.get(id)
      const link = propertyValue(element, 'w:numStyleLink')
      if (!element || link === undefined) return element && { id, element }
      const style = this.#styles.find(link, 'numbering')
      current = this.#instances.get(style?.paragraph.numbering?.id ?? '')
    }
    return undefined
  }
}

function addLevel(levels: Map<number, XmlElement>, level: XmlElement): void {
  const index = wholeNumber(level.attributes['w:ilvl'])
  if (index !== undefined) levels.set(index, level)
}
