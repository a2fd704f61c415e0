import { mixinValue } from '#office/model/mixins/mixin.ts'
import type { AnyClass } from '#office/model/mixins/self-property-name.ts'
import type { FlushLoop } from '../flush/flush-loop.ts'
import type { FlushTicks } from '../flush/flush-ticks.ts'
import type { PendingTransform } from './pending-transform.ts'
import type { ViewStates } from './view-states.ts'

/** What a view consists of. Each part owns something that it alone changes. */
export interface ViewParts {
  /** what is still to be drawn, and the drawing */
  readonly flushing: FlushLoop
  /** who waits for that */
  readonly ticks: FlushTicks
  /** the document that others share, and the one that the view shows */
  readonly states: ViewStates
  /** the change that is being made */
  readonly pending: PendingTransform
}

/**
 * The methods of its parts that a view has itself: whoever holds a view needn't know them. They are listed
 * here, as each would do no more than call the other.
 */
const sharedMethods = {
  flushing: [
    'getOperation',
    'hasOperation',
    'ensureOperation',
    'startOperation',
    'endOperation',
    'isViewSync',
    'requestFlush',
    'cancelFlush',
    'pauseFlush',
    'resumeFlush',
    'ensureFlush',
    'isFlushing',
    'isIdle',
    'assertIdle',
    'updateScheduleTimer',
    'flush',
    'flushProgressive',
    'ensureFlushGenerator',
    'createFlushGenerator',
    'draw',
    'markRangeDirty',
    'markNodeDirty',
    'markAllDirty',
  ],
  ticks: [
    'nextTick',
    'nextFlushTick',
    'nextDrawTick',
    'nextTaskTick',
    'createFlushTick',
    'createDrawTick',
    'createTaskTick',
  ],
  states: [
    'updateState',
    'resetState',
    'hasConsistentState',
    'getStateMapping',
    'ensureStateMapping',
    'setStateMapping',
    'branchLocalState',
    'createLocalTransform',
  ],
  pending: [
    'ensureTransform',
    'createEditorTransform',
    'getPendingTransform',
    'setPendingTransform',
    'clearPendingTransform',
    'apply',
    'applyTransform',
    'dropTransform',
    'convertMasterTransform',
  ],
} as const satisfies { readonly [Part in keyof ViewParts]: readonly (keyof ViewParts[Part])[] }

type SharedBy<Part extends keyof ViewParts> = Pick<
  ViewParts[Part],
  Extract<(typeof sharedMethods)[Part][number], keyof ViewParts[Part]>
>

export type SharedMethods = SharedBy<'flushing'> &
  SharedBy<'ticks'> &
  SharedBy<'states'> &
  SharedBy<'pending'>

type Methods = Readonly<Record<string, (...args: unknown[]) => unknown>>

export function shareMethods(type: AnyClass<ViewParts>): void {
  for (const [part, names] of Object.entries(sharedMethods)) {
    for (const name of names) {
      mixinValue(type, name, function (this: Record<string, Methods>, ...args: unknown[]) {
        return this[part]![name]!(...args)
      })
    }
  }
}
