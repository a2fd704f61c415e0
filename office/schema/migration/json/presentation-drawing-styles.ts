/*
 * Takes the look of a drawn path out of its `path_config`: the stroke or fill values go into
 * `stroke_config` or `fill_config`, and a boolean `stroke` or `fill` tells whether it shows. Both
 * converters go through moveStyle, which picks the keys, and readStyle, which judges them. A node
 * without a path record comes back as it is, and the given node is never changed in place.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { isRecord } from '#office/model/values/records.ts'
import { type JsonNode, withAttrs } from './walk-json-tree.ts'

const invisibleColors: readonly unknown[] = ['none', 'transparent', '']

/** How lines were drawn moves out of the path's attributes into a record of its own, with a switch. */
export function convertStroke(node: JsonNode): JsonNode {
  return moveStyle(node, 'stroke', ['stroke', 'stroke-opacity', 'stroke-width', 'stroke-dasharray'])
}

export function convertFill(node: JsonNode): JsonNode {
  return moveStyle(node, 'fill', ['fill', 'fill-opacity'])
}

function moveStyle(node: JsonNode, name: 'stroke' | 'fill', keys: readonly string[]): JsonNode {
  const path = node.attrs?.path_config
  if (!isRecord(path)) return node

  // A key whose value is null isn't moved: it stays in `path_config` and has no say in whether the
  // style is drawn.
  const isMoved = (key: string) => keys.includes(key) && path[key] != null
  const entries = Object.entries(path)
  const { isDrawn, config } = readStyle(
    name,
    Object.fromEntries(entries.filter(([key]) => isMoved(key))),
  )
  return withAttrs(node, {
    path_config: Object.fromEntries(entries.filter(([key]) => !isMoved(key))),
    ...(config && { [`${name}_config`]: config }),
    ...(isDrawn !== undefined && { [name]: isDrawn }),
  })
}

interface DrawnStyle {
  /** nothing when the old style didn't tell */
  readonly isDrawn?: boolean
  readonly config?: AttrValues
}

function readStyle(name: string, given: AttrValues): DrawnStyle {
  const style: Record<string, unknown> = { ...given }
  const opacity = `${name}-opacity`
  const width = `${name}-width`
  if (style['stroke-dasharray'] === '') style['stroke-dasharray'] = 'none'
  if (opacity in style) style[opacity] = toNumber(style[opacity], 1)
  if (width in style) style[width] = toNumber(style[width], 0)

  let isHidden = false
  // A missing colour hides nothing. Stroke 'none' with width '2' gives `false` and a config that
  // holds only the width, 2.
  if (invisibleColors.includes(style[name]) || style[opacity] === 0) {
    isHidden = true
    delete style[name]
    delete style[opacity]
  }
  // '0px' is read as 0, and so is a width that can't be parsed. Either hides the line, but its
  // colour stays in the config.
  if (style[width] === 0) {
    isHidden = true
    delete style[width]
  }
  const config = Object.keys(style).length > 0 ? style : undefined
  if (isHidden) return { isDrawn: false, config }
  return config ? { isDrawn: true, config } : {}
}

function toNumber(value: unknown, fallback: number): number {
  const number = Number.parseFloat(String(value))
  return Number.isNaN(number) ? fallback : number
}
