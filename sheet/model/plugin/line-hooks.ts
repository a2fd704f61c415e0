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

/** They tell that the look of whole lines, or of the sheet, has changed, and which cells changed with it. */
export const sharedStyleHooks = [
  'afterRowStyleChange',
  'afterColStyleChange',
  'afterGlobalStyleChange',
] as const
