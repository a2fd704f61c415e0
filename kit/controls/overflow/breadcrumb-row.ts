export interface BreadcrumbItem {
  readonly id: string | number
  /** the text */
  readonly display: string
}

/** "-" stands for a divider. */
export type ActionEntry = BreadcrumbItem | '-'

/** What one place of the row holds */
export type DisplayItem =
  | (BreadcrumbItem & { readonly type: 'normal'; readonly ellipsis?: boolean })
  | (BreadcrumbItem & {
      readonly type: 'action'
      readonly items: readonly ActionEntry[]
      readonly ellipsis?: boolean
    })
  | (BreadcrumbItem & { readonly type: 'divider' })
  | (BreadcrumbItem & { readonly type: 'compressed'; readonly items: readonly BreadcrumbItem[] })

/** How much a row gives up to fit: items in the middle first, then the length of its ends. */
export interface RowFold {
  /** How many of the items between the ends are in the menu, from the first on */
  readonly folded: number
  readonly shortensFirst: boolean
  readonly shortensLast: boolean
}

export const unfolded: RowFold = { folded: 0, shortensFirst: false, shortensLast: false }

/** The next step, or nothing where the row can give up no more. */
export function foldFurther(fold: RowFold, itemNumber: number): RowFold | undefined {
  if (fold.folded < itemNumber - 2) return { ...fold, folded: fold.folded + 1 }
  if (!fold.shortensFirst && itemNumber > 0) return { ...fold, shortensFirst: true }
  if (!fold.shortensLast && itemNumber > 1) return { ...fold, shortensLast: true }
  return undefined
}

export function buildRow(
  items: readonly BreadcrumbItem[],
  fold: RowFold,
  actions: readonly ActionEntry[] | undefined,
): readonly DisplayItem[] {
  const shown: DisplayItem[] = items.map((item, index) => {
    const isLast = index === items.length - 1
    const ellipsis =
      (index === 0 && fold.shortensFirst) || (index > 0 && isLast && fold.shortensLast)
    if (isLast && actions) return { ...item, type: 'action', items: actions, ellipsis }
    return { ...item, type: 'normal', ellipsis }
  })
  if (fold.folded > 0) {
    shown.splice(1, fold.folded, {
      type: 'compressed',
      id: 'v-breadcrumb-compressed',
      display: '...',
      items: items.slice(1, 1 + fold.folded),
    })
  }
  return shown.flatMap((item, index): DisplayItem[] => {
    if (index === 0) return [item]
    const placeInRow = 2 * index - 1
    return [{ type: 'divider', id: `v-breadcrumb-divider-${placeInRow}`, display: '/' }, item]
  })
}
