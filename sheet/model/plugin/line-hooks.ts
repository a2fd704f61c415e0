import type { Axis } from '../range/coord.ts'

type Moment =
  'beforeCreate' | 'afterCreate' | 'beforeRemove' | 'afterRemove' | 'beforeMove' | 'afterMove'

/** The hook that a sheet runs when rows, or columns, come, go or change places. */
export function getLineHook(moment: Moment, axis: Axis): `${Moment}${'Row' | 'Col'}` {
  return `${moment}${axis === 'row' ? 'Row' : 'Col'}`
}
