import type { Size } from '#common/size.ts'
import {
  isAttrs,
  type RenderAttrs,
  type RenderSlot,
  type RenderStructure,
} from '#office/model/rendering/render-spec.ts'
import { fillFactors, shadeMatrix } from './geometry/path-shades.ts'
import type { DrawnPath } from './geometry/shape-geometry.ts'
import type { PathFill } from './geometry/stored-outline.ts'

/** SVG presentation attributes by name. */
type Attrs = Readonly<Record<string, unknown>>
type MutableAttrs = Record<string, unknown>

type Path = Pick<DrawnPath, 'define'> & Partial<DrawnPath>

const element = (...spec: [string, ...RenderSlot[]]): RenderStructure => spec

/** Whole pixels; 1 instead of none. */
const frameLength = (length: number) => `${Math.ceil(length) || 1}px`

const without = (attrs: Attrs, ...keys: readonly string[]): MutableAttrs =>
  Object.fromEntries(Object.entries(attrs).filter(([key]) => !keys.includes(key)))

const sizeAttrs = ({ width, height }: Size) => ({
  width: String(Math.abs(width)),
  height: String(Math.abs(height)),
})

const stretchedImage = (size: Size, x = 0, y = 0): RenderStructure =>
  element('image', { preserveAspectRatio: 'none', x: `${x}`, y: `${y}`, ...sizeAttrs(size) })

/**
 * How far, in px, a picture that fills a shape runs out of it: patterns repeat, and browsers mix the
 * colours where one copy ends and the next begins. Short shapes would show that their picture is larger.
 */
const bleedOf = (length: number) => Math.min(1, Math.abs(length) / 50)

/** Thin lines are hard to hit: the invisible copy that takes the pointer is at least so many px wide. */
const triggerWidth = 10

/** px of the line around an object that somebody has selected */
export const highlightWidth = 3

const shadeId = (patternId: string, fill: PathFill | undefined) => `${patternId}-${fill}`

/** The render specs of all that a drawing's box shows. Members that nothing here calls are for editors. */
export class DrawingSpecFactory {
  createSvg(width: number, height: number, ...children: readonly RenderSlot[]): RenderStructure {
    return element(
      'svg',
      {
        'pointer-events': 'none',
        fill: 'none',
        stroke: 'none',
        'fill-rule': 'evenodd',
        overflow: 'visible',
        width: frameLength(width),
        height: frameLength(height),
        inline_style: { position: 'absolute' },
      },
      ...children,
    )
  }

  createGroup(...children: readonly RenderSlot[]): RenderStructure {
    return element('g', ...children)
  }

  createGroupWithAttrs(attrs: Attrs = {}, ...children: readonly RenderSlot[]): RenderStructure {
    return element('g', attrs, ...children)
  }

  /** The caller sets the picture's source later: its file id isn't written. */
  createChartGroup(_fileId: string, size: Size): RenderStructure {
    return this.createGroup(stretchedImage(size))
  }

  /** Writes into the attributes that it is given; `makePathAttrs` leaves them as they are. */
  setupDefaultPathAttrs(attrs: MutableAttrs, define: string): MutableAttrs {
    attrs.d = define
    return attrs
  }

  makePathAttrs(attrs: Attrs, define: string): MutableAttrs {
    return this.setupDefaultPathAttrs({ ...attrs }, define)
  }

  /** One element for each path that has anything to draw. */
  createPathsGroup(
    attrs: Attrs,
    paths: readonly Path[],
    makeAttrs: (attrs: Attrs, path: Path) => Attrs,
    groupAttrs?: Attrs,
  ): RenderStructure {
    const drawn = paths.filter(path => path.define)
    return this.createGroupWithAttrs(
      groupAttrs,
      ...drawn.map(path => element('path', makeAttrs(attrs, path))),
    )
  }

  /** Invisible copies of the paths that take the pointer, which everything else lets through. */
  createTriggerGroup(attrs: Attrs, paths: readonly Path[]): RenderStructure {
    const given = Number.parseInt(String(attrs['stroke-width']), 10) || 0
    const makeAttrs = (own: Attrs, path: Path) => ({
      ...this.makePathAttrs(without(own, 'stroke-dasharray'), path.define),
      class: 'orli-o-slide-pm-svg-element-trigger',
      fill: path.fill === 'none' ? 'none' : '#000000',
      'fill-opacity': '0',
      stroke: '#000000',
      'stroke-opacity': '0',
      'stroke-width': Math.max(triggerWidth, given),
    })
    return this.createPathsGroup(attrs, paths, makeAttrs, { 'pointer-events': 'visiblePainted' })
  }

  /** The caller sets the picture's source later, whatever the fill says. */
  createPatternGroup(id: string | null | undefined, _fill: unknown, size: Size): RenderStructure {
    if (!id) return this.createGroup()
    const [x, y] = [bleedOf(size.width), bleedOf(size.height)]
    const tile = { width: Math.abs(size.width) + 2 * x, height: Math.abs(size.height) + 2 * y }
    const attrs = {
      id,
      x: `${-x}`,
      y: `${-y}`,
      patternUnits: 'userSpaceOnUse',
      patternContentUnits: 'userSpaceOnUse',
      ...sizeAttrs(tile),
    }
    return this.createGroup(element('pattern', attrs, stretchedImage(tile, -x, -y)))
  }

  createShapeGroup(
    attrs: Attrs,
    paths: readonly Path[],
    groupAttrs?: Attrs,
    patternId?: string | null,
  ): RenderStructure {
    const makeAttrs = (own: Attrs, path: Path) => {
      const result = this.makePathAttrs(own, path.define)
      const isFilled = patternId && path.fill !== 'none'
      const fill = isFilled ? `url(#${patternId})` : path.color
      if (fill) result.fill = fill
      if (isFilled && fillFactors.has(path.fill)) {
        result.filter = `url(#${shadeId(patternId, path.fill)})`
      }
      if (path.stroke === false) result.stroke = 'none'
      return result
    }
    return this.createPathsGroup(attrs, paths, makeAttrs, groupAttrs)
  }

  /** What makes the faces of a shape lighter and darker that is filled with a picture, which has one look for all. */
  createShadeGroup(patternId: string, paths: readonly Path[]): RenderStructure {
    const shades = [...fillFactors].filter(([fill]) => paths.some(path => path.fill === fill))
    return this.createGroup(
      ...shades.map(([fill, factor]) =>
        element(
          'filter',
          { id: shadeId(patternId, fill), 'color-interpolation-filters': 'sRGB' },
          element('feColorMatrix', { values: shadeMatrix(factor) }),
        ),
      ),
    )
  }

  /** The outline once more, above the fill, for attributes with a "stroke-type". Nothing here sets one. */
  createShapeStrokeGroup(attrs: Attrs, paths: readonly Path[]): RenderStructure {
    return 'stroke-type' in attrs ? this.createStrokeGroup(attrs, paths) : this.createGroup()
  }

  createStrokeGroup(attrs: Attrs, paths: readonly Path[]): RenderStructure {
    return this.createLineGroup(without(attrs, 'fill', 'fill-opacity'), paths)
  }

  createLineGroup(attrs: Attrs, paths: readonly Path[]): RenderStructure {
    return this.createPathsGroup(attrs, paths, (own, path) => this.makePathAttrs(own, path.define))
  }

  /** Arrow heads have their line's colour and, however it is dashed, a solid edge. */
  createArrowGroup(attrs: Attrs, paths: readonly Path[]): RenderStructure {
    const solid = without(attrs, 'stroke-dasharray')
    const makeAttrs = (own: Attrs, path: Path) => ({
      ...this.makePathAttrs(own, path.define),
      fill: path.color ?? own.stroke,
      'fill-opacity': own['stroke-opacity'],
      // The usual limit of 4 would cut off the sharp corners of notched heads.
      'stroke-miterlimit': 10,
    })
    return this.createPathsGroup(solid, paths, makeAttrs)
  }

  /** The caller sets its size. */
  createHighlightRect(): RenderStructure {
    return element('rect', {
      rx: 1,
      ry: 1,
      fill: 'none',
      stroke: '#000000',
      'stroke-width': highlightWidth,
    })
  }

  createHighlightRectGroup(): RenderStructure {
    return this.createGroup(this.createHighlightRect())
  }

  createDiv(...children: readonly RenderSlot[]): RenderStructure {
    return element('div', { inline_style: { position: 'absolute' } }, ...children)
  }

  /** Without a size of its own; attributes may stand before the children. */
  createNodeDiv(className: string, ...slots: readonly RenderSlot[]): RenderStructure {
    const [first, ...rest] = slots
    const given: RenderAttrs = isAttrs(first) ? first : {}
    const attrs = {
      class: className,
      ...given,
      inline_style: {
        position: 'absolute',
        width: '0px',
        height: '0px',
        ...(given.inline_style as object | undefined),
      },
    }
    return element('div', attrs, ...(isAttrs(first) ? rest : slots))
  }

  createInstanceTextDiv({ width }: Size, ...children: readonly RenderSlot[]): RenderStructure {
    const inline_style = { visibility: 'hidden', position: 'absolute', width: `${width}px` }
    return element('div', { inline_style }, ...children)
  }

  createTriggerDiv(
    { width, height }: Size,
    style: Attrs = {},
    ...children: readonly RenderSlot[]
  ): RenderStructure {
    const inline_style = {
      visibility: 'hidden',
      position: 'absolute',
      width: `${width}px`,
      height: `${height}px`,
      ...style,
    }
    return element('div', { inline_style }, ...children)
  }

  createIndicatorWrapper(left?: number, top?: number): RenderStructure {
    return element('div', {
      class: 'DocEngine-non-printable orli-o-pm-plugin-indicator-wrapper',
      inline_style: { position: 'absolute', left: `${left || 0}px`, top: `${top || 0}px` },
    })
  }
}

export const drawingSpecs = new DrawingSpecFactory()
