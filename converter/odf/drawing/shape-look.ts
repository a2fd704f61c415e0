import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'

/** Outlines have a style for each level, with its number at the end of the name. */
const firstOutline = /outline1$/

/** The style that programs give every text box */
const frameStyle = 'Frame'

/** What decides how a shape looks, by name */
interface LookNames {
  /** such as "draw:frame" */
  readonly element: string
  readonly family: string
  readonly style: string | undefined
}

/** Shapes that hold a text box name the style of such frames, but look like other shapes. */
export function lookOf({ element, family, style }: LookNames, styles: OdfStyles): Properties {
  const names = element === 'draw:frame' ? [] : styles.withParents(family, style)
  const frame = names.indexOf(frameStyle)
  if (frame === -1) return styles.propertiesOf(family, style)
  return withOwn(styles.propertiesOf(family, undefined), family, names.slice(0, frame), styles)
}

/** A look with what each of these styles says itself, the nearest of which comes first. */
const withOwn = (
  below: Properties,
  family: string,
  names: readonly string[],
  styles: OdfStyles,
): Properties =>
  names.reduceRight((look, name) => overlay(look, styles.ownPropertiesOf(family, name)), below)

/** Levels below the first one have styles of their own, over which the shape's own changes count. */
export function lookOfLevel(
  level: number,
  { family, style }: Omit<LookNames, 'element'>,
  styles: OdfStyles,
): Properties {
  const whole = styles.propertiesOf(family, style)
  if (family === 'graphic' || level === 0) return whole
  const names = styles.withParents(family, style)
  const first = names.findIndex(name => firstOutline.test(name))
  const outline = names[first]?.replace(/1$/, String(level + 1))
  if (!styles.find(family, outline)) return whole
  return withOwn(styles.propertiesOf(family, outline), family, names.slice(0, first), styles)
}
