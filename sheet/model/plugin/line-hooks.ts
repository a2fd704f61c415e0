import type { Axis } from '../../range/coord.ts'

type Moment =
  'beforeCreate' | 'afterCreate' | 'beforeRemove' | 'afterRemove' | 'beforeMove' | 'afterMove'

/** The hook that a sheet runs when rows, or columns, come, go or change places. */
export function getLineHook<When extends Moment>(
  moment: When,
  axis: Axis,
): `${When}${'Row' | 'Col'}` {
  return `${moment}${axis === 'row' ? 'Row' : 'Col'}`
}

/** The hook by which plugins save what they hold of rows, or columns, that are about to go. */
export function getRemovedInfoHook(axis: Axis) {
  return axis === 'row' ? 'collectRemovedRowInfo' : 'collectRemovedColInfo'
}

/** They tell that the look of whole lines, or of the sheet, has changed, and which cells changed with it. */
export const sharedStyleHooks = [
  'afterRowStyleChange',
  'afterColStyleChange',
  'afterGlobalStyleChange',
] as const
