import {
  DECORATOR_PAGE_TYPES,
  type DecoratorPageType,
  type DecoratorType,
} from '#office/schema/containers/page-decorate.ts'
import type { PageSides } from '#office/schema/node-state.ts'

export type MarginDecorator = Exclude<DecoratorType, 'page_num'>

/** What the pages of one type show of one kind of decorator. */
export interface DecoratorInfo {
  /** px as it was drawn; absent when it wasn't */
  readonly height?: number
  /** the type whose decorator they show, which may be a section's own; null for none */
  readonly view_type: string | null
  /** px that a header or footer takes */
  readonly view_height?: number
  /** where a page number stands: "t" or "b", then "l" or "r" */
  readonly view_pos?: string | null
}

export type DecoratorTable = Readonly<
  Record<DecoratorType, Readonly<Record<DecoratorPageType, DecoratorInfo>>>
>

/** The heights of the headers and footers as they were drawn, px. */
export type DrawnHeights = Readonly<Record<MarginDecorator, Map<string, number>>>

/** The attributes that say what appears, as the page decorate node has them. */
export type DecorateAttrs = Readonly<Record<string, unknown>>

export interface DecoratorLimits {
  readonly margins: PageSides
  /** the most px that a header or footer may take, unless the margin is larger */
  readonly maximum: number
}

export function createDecoratorTable(
  attrs: DecorateAttrs,
  heights: DrawnHeights,
  limits: DecoratorLimits,
): DecoratorTable {
  const inMargin = (kind: MarginDecorator) =>
    byPageType(type => ({
      height: heights[kind].get(type),
      ...shownDecorator(kind, attrs['place-show'] ? shownType(attrs, type) : null, heights, limits),
    }))
  return {
    header: inMargin('header'),
    footer: inMargin('footer'),
    page_num: byPageType(type => {
      // Despite its name, `num-cover` leaves the number out on the first page.
      const isShown = attrs['num-show'] && !(type === 'cover' && attrs['num-cover'])
      return isShown
        ? { view_type: 'normal', view_pos: numberPosition(attrs, type) }
        : { view_type: null, view_pos: null }
    }),
  }
}

/** What pages show that have the header or footer of this type. */
export function shownDecorator(
  kind: MarginDecorator,
  type: string | null,
  heights: DrawnHeights,
  { margins, maximum }: DecoratorLimits,
): DecoratorInfo {
  const drawn = type ? (heights[kind].get(type) ?? 0) : 0
  const margin = kind === 'header' ? margins.top : margins.bottom
  // The margin wins where it is larger than what a header may take.
  return { view_type: type, view_height: Math.max(margin, Math.min(drawn, maximum)) }
}

/** The types of pages that have another room for text than before. */
export function findResizedTypes(
  before: DecoratorTable,
  after: DecoratorTable,
): readonly DecoratorPageType[] {
  return DECORATOR_PAGE_TYPES.filter(type =>
    (['header', 'footer'] as const).some(
      kind => before[kind][type].view_height !== after[kind][type].view_height,
    ),
  )
}

function shownType(attrs: DecorateAttrs, type: DecoratorPageType): DecoratorPageType {
  return type !== 'normal' && attrs[`place-${type}`] ? type : 'normal'
}

function numberPosition(attrs: DecorateAttrs, type: DecoratorPageType): string {
  const [vertical, side] = String(attrs['num-pos'] ?? 'br')
  const isMirrored = type === 'even' && Boolean(attrs['num-even'])
  return `${vertical}${(side === 'r') === isMirrored ? 'l' : 'r'}`
}

function byPageType(
  create: (type: DecoratorPageType) => DecoratorInfo,
): Readonly<Record<DecoratorPageType, DecoratorInfo>> {
  return { cover: create('cover'), even: create('even'), normal: create('normal') }
}
