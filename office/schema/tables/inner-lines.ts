import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { BorderSide } from '../node-state.ts'
import type { CellBorders } from './cell-borders.ts'

/** px of a gap, the line inside it, the next gap and so on, from a cell's border on */
type GapsAndLines = readonly number[]

const side = AttrSpec.createOptional({ array: new AttrSpec({ normalizer: 'number' }) })

/** Lines along the inside of a cell's borders. They run along the whole cell, and take no room from its text. */
export const innerLinesAttr = AttrSpec.createOptional({
  deep: { left: side, top: side, right: side, bottom: side } satisfies AttrMap,
})

interface InnerLine {
  /** px from the border */
  readonly distance: number
  readonly width: number
}

/** CSS has no borders of three or of unequal lines, so all but the outermost line are painted as background images. */
export function innerLinesStyle(
  cell: Node,
  borders: CellBorders,
): Readonly<Record<string, string>> {
  const stored = own(cell.attrs, 'innerLines') as
    | Readonly<Partial<Record<BorderSide, GapsAndLines>>>
    | undefined
  if (!stored) return {}
  const lines = {
    left: linesOf(stored.left),
    top: linesOf(stored.top),
    right: linesOf(stored.right),
    bottom: linesOf(stored.bottom),
  }
  const grounds = sides.flatMap(([name, from, to]) =>
    lines[name].map(({ distance, width }, index) => {
      // Lines that meet in a corner end there.
      const start = lines[from][index]?.distance ?? 0
      const end = lines[to][index]?.distance ?? 0
      const length = `calc(100% - ${start + end}px)`
      const isUpright = from === 'top'
      return {
        image: `linear-gradient(${borders[name].color}, ${borders[name].color})`,
        place: isUpright
          ? `${name} ${distance}px top ${start}px`
          : `left ${start}px ${name} ${distance}px`,
        size: isUpright ? `${width}px ${length}` : `${length} ${width}px`,
      }
    }),
  )
  return {
    'background-image': grounds.map(({ image }) => image).join(', '),
    'background-position': grounds.map(({ place }) => place).join(', '),
    'background-size': grounds.map(({ size }) => size).join(', '),
    'background-repeat': 'no-repeat',
  }
}

/** Each side with those where its lines begin and end. */
const sides = [
  ['left', 'top', 'bottom'],
  ['top', 'left', 'right'],
  ['right', 'top', 'bottom'],
  ['bottom', 'left', 'right'],
] as const

function linesOf(gapsAndLines: GapsAndLines = []): InnerLine[] {
  const lines: InnerLine[] = []
  let distance = 0
  for (const [index, width] of gapsAndLines.entries()) {
    if (index % 2 === 1) lines.push({ distance, width })
    distance += width
  }
  return lines
}
