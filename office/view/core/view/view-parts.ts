import { mixinGetter, mixinValue } from '#office/model/mixins/mixin.ts'
import type { AnyClass } from '#office/model/mixins/self-property-name.ts'
import type { FlushLoop } from '../flush/flush-loop.ts'
import type { FlushRequest } from '../flush/flush-request.ts'
import type { FlushTicks } from '../flush/flush-ticks.ts'
import type { PendingChanges } from '../flush/pending-changes.ts'
import type { RangeMarking } from '../marked-ranges/range-marking.ts'
import type { HelperStore } from './helper-store.ts'
import type { LocalSteps } from './local-steps.ts'
import type { PendingTransform } from './pending-transform.ts'
import type { ViewAttention } from './view-attention.ts'
import type { ViewSettings } from './view-settings.ts'
import type { ViewStates } from './view-states.ts'

/** What a view consists of. Each part has one task, and what it holds is changed by it alone. */
export interface ViewParts {
  readonly settings: ViewSettings
  /** what is still to be drawn */
  readonly changes: PendingChanges
  /** when that begins or goes on */
  readonly flushRequest: FlushRequest
  /** the drawing, and what follows it */
  readonly flushing: FlushLoop
  /** who waits for that */
  readonly ticks: FlushTicks
  /** the document that others share, and the one that the view shows */
  readonly states: ViewStates
  /** the steps that only this view sees: what the shown document has beyond the shared one */
  readonly localSteps: LocalSteps
  /** marks places of the document; `states` holds the marked ones, which follow its changes */
  readonly marking: RangeMarking
  /** the focus, and what is scrolled to */
  readonly attention: ViewAttention
  /** the change that is being made */
  readonly pending: PendingTransform
  /** what it has made for its plugins */
  readonly helperStore: HelperStore
}

/** What its parts hold that can be read from the view itself. */
const sharedFields = {
  settings: ['options', 'mode', 'userInfo', 'locale', 'hook', 'enableBreakLineHook'],
  changes: ['operation', 'dirtyNodes'],
  flushRequest: ['scheduleTimer', 'flushScheduled'],
  flushing: ['flushGenerator', 'flushRunning', 'flushingPhase'],
  ticks: ['tickMap'],
  states: ['masterDoc', 'masterCommentStore', 'ranges'],
  localSteps: ['stateMappingMasterLocal', 'stateMappingLocalMaster'],
  marking: [],
  attention: [],
  pending: ['transform'],
  helperStore: ['helpers'],
} as const satisfies { readonly [Part in keyof ViewParts]: readonly (keyof ViewParts[Part])[] }

/**
 * The methods of its parts that a view has itself: whoever holds a view needn't know them. They are listed
 * here, as each would do no more than call the other.
 */
const sharedMethods = {
  settings: [
    'getMode',
    'getUserId',
    'getUserName',
    'getUserInfo',
    'setUserInfo',
    'getLocale',
    'setLocale',
    'getOption',
    'translate',
    'getViewport',
    'isPermission',
    'isWritable',
    'isCommentable',
    'isReadable',
  ],
  changes: [
    'getOperation',
    'hasOperation',
    'ensureOperation',
    'startOperation',
    'endOperation',
    'isViewSync',
    'markRangeDirty',
    'markNodeDirty',
    'markAllDirty',
  ],
  flushRequest: ['requestFlush', 'cancelFlush', 'updateScheduleTimer'],
  flushing: [
    'pauseFlush',
    'resumeFlush',
    'ensureFlush',
    'isFlushing',
    'isIdle',
    'assertIdle',
    'flush',
    'flushProgressive',
    'flushView',
    'ensureFlushGenerator',
    'createFlushGenerator',
    'draw',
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
  states: ['updateState', 'resetState', 'hasConsistentState'],
  localSteps: [
    'getStateMapping',
    'ensureStateMapping',
    'setStateMapping',
    'branchLocalState',
    'createLocalTransform',
  ],
  marking: ['markRange', 'markNode', 'markObject', 'removeRange'],
  attention: ['hasFocus', 'doFocus', 'focus', 'cancelFocus', 'scrollIntoView', 'doScroll'],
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
  helperStore: [
    'addHelper',
    'destroyHelper',
    'destroyHelpers',
    'createFlushScheduler',
    'createWatcher',
    'watchState',
    'watchSelection',
  ],
} as const satisfies { readonly [Part in keyof ViewParts]: readonly (keyof ViewParts[Part])[] }

type SharedNames = typeof sharedFields | typeof sharedMethods

type SharedBy<Part extends keyof ViewParts> = Readonly<
  Pick<ViewParts[Part], Extract<SharedNames[Part][number], keyof ViewParts[Part]>>
>

export type SharedMembers = SharedBy<'settings'> &
  SharedBy<'changes'> &
  SharedBy<'flushRequest'> &
  SharedBy<'flushing'> &
  SharedBy<'ticks'> &
  SharedBy<'states'> &
  SharedBy<'localSteps'> &
  SharedBy<'marking'> &
  SharedBy<'attention'> &
  SharedBy<'pending'> &
  SharedBy<'helperStore'>

type Methods = Readonly<Record<string, (...args: unknown[]) => unknown>>

export function shareMembers(type: AnyClass<ViewParts>): void {
  for (const [part, names] of Object.entries(sharedFields)) {
    for (const name of names) {
      mixinGetter(type, name, function () {
        return Reflect.get(this[part as keyof ViewParts], name)
      })
    }
  }
  for (const [part, names] of Object.entries(sharedMethods)) {
    for (const name of names) {
      mixinValue(type, name, function (this: Record<string, Methods>, ...args: unknown[]) {
        return this[part]![name]!(...args)
      })
    }
  }
}
