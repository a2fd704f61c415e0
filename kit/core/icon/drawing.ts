import { type FunctionalComponent, h } from 'vue'

/**
 * One icon as plain data. Coordinates count from the top left corner of a square of 16, 20 or 24
 * units; drawn without another size, a unit is one pixel. Edges are crisp on whole units, so the
 * middle of a line 2 wide belongs there, and that of a line 1 wide half a unit beside.
 */
export interface Drawing {
  readonly grid: 16 | 20 | 24
  /** Of a drawing that isn't square */
  readonly width?: number
  /** The parts, the later over the earlier: path data of a filled shape, or a part in full. */
  readonly parts: readonly (string | DrawingPart)[]
}

export interface DrawingPart {
  readonly path: string
  /**
   * Width of a drawn line with round ends; without it the path is a filled shape. A line of next to
   * no length, such as "v.01", is a dot.
   */
  readonly line?: number
  /** For the few parts that don't take the colour of the text around the icon. */
  readonly color?: string
}

/** The same shapes in one colour that doesn't follow the text. */
/* @__NO_SIDE_EFFECTS__ */
export function tinted({ parts, ...drawing }: Drawing, color: string): Drawing {
  const paint = (part: string | DrawingPart) =>
    typeof part === 'string' ? { path: part, color } : { ...part, color }
  return { ...drawing, parts: parts.map(paint) }
}

/** px */
interface IconSize {
  width?: number | string
  height?: number | string
}

export type IconComponent = FunctionalComponent<IconSize>

const drawings = new WeakMap<object, Drawing>()

/** What a component of `drawIcon` draws */
export function drawingOf(component: unknown): Drawing | undefined {
  return typeof component === 'function' ? drawings.get(component) : undefined
}

/** The component that draws an icon, in the colour and opacity that its surroundings give. */
/* @__NO_SIDE_EFFECTS__ */
export function drawIcon(drawing: Drawing): IconComponent {
  const { grid, width: ownWidth = grid, parts } = drawing
  const shapes = parts.map(part => (typeof part === 'string' ? { path: part } : part))
  const fixedAttributes = {
    viewBox: `0 0 ${ownWidth} ${grid}`,
    fill: 'none',
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    focusable: false,
    // What an icon means is said by the element around it, if at all.
    'aria-hidden': true,
  }
  const DrawnIcon: IconComponent = ({ width = ownWidth, height = grid }) =>
    h(
      'svg',
      { width, height, ...fixedAttributes },
      shapes.map(({ path, line, color = 'currentColor' }) =>
        line === undefined
          ? h('path', { d: path, fill: color })
          : h('path', { d: path, stroke: color, 'stroke-width': line }),
      ),
    )
  DrawnIcon.props = { width: [Number, String], height: [Number, String] }
  drawings.set(DrawnIcon, drawing)
  return DrawnIcon
}
