import type { Point } from '#office/drawing/math/point.ts'
import type { Step } from '#office/editing/steps/step.ts'
import type { StepResult } from '#office/editing/steps/step-result.ts'
import type { EditorTransform } from '#office/editing/transforms/editor-transform.ts'
import type { RevisionTransform } from '#office/editing/transforms/revision-transform.ts'
import type { Transform } from '#office/editing/transforms/transform.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import {
  FirstResultSubscription,
  type HandlerList,
  PipelineSubscription,
  PromiseSubscription,
  Subscription,
} from '#office/model/lists/handler-list.ts'
import type { Mapping } from '#office/model/maps/mapping.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { AnySubscription } from '../plugin-host/listener-target.ts'
import type { ApplyOptions } from './pending-transform.ts'
import type { UserInfo } from './view-options.ts'

/** Which of the slices of one drawing has just ended. */
export interface DrawProgress {
  readonly first: boolean
  readonly last: boolean
}

/** Each redrawn node, at its position. */
export type RedrawnNodes = Map<Node, number>

type StateListener = (
  doc: RootNode,
  commentStore: CommentStore,
  selection: MultiSelection | null,
) => void

/** A state that was set as a whole has no mapping and no old state. */
type StateChangeListener = (
  mapping: Mapping | undefined,
  doc: RootNode,
  commentStore: CommentStore,
  oldDoc: RootNode | undefined,
  oldCommentStore: CommentStore | undefined,
) => void

type SelectionListener = (selection: MultiSelection | null, old: MultiSelection | null) => void

// What editing and collaborating components tell each other by these names is their own affair.
type OpenListener = (...args: never[]) => unknown

/** The events of every view, and what their listeners look like. */
interface CommonListeners {
  userInfoChange: (info: UserInfo, old: UserInfo) => void
  localeChange: (locale: string, old: string) => void
  destroy: () => void

  // The state of a view is the one that it shows, its master state the one that others share (`ViewStates`).
  // A state that comes as a whole is set, any other change updates it. Where the state of the view is derived anew from
  // the master state, that update is framed by the two events of a reset.
  beforeSetState: StateListener
  setState: StateListener
  beforeUpdateState: StateListener
  updateState: StateListener
  beforeResetState: (doc: RootNode, commentStore: CommentStore) => void
  resetState: (doc: RootNode, commentStore: CommentStore) => void
  masterStateChange: StateChangeListener
  stateChange: StateChangeListener
  /** may add steps that only this view sees */
  applyLocalTransform: (transform: RevisionTransform) => void
  localTransform: (transform: RevisionTransform) => void
  beforeTransformStep: (step: Step, transform: EditorTransform) => void
  transformStep: (step: Step, transform: EditorTransform, result: StepResult) => void
  /** a truthy answer cancels the transform */
  filterTransform: (transform: EditorTransform) => unknown
  beforeTransform: (transform: EditorTransform, options: ApplyOptions) => void
  transform: (transform: EditorTransform, master: Transform, options: ApplyOptions) => void
  selectionChange: (selection: MultiSelection | null) => void
  activeMarkChange: () => void

  // A flush raises these in this order (`FlushLoop`).
  flushing: () => void
  startDraw: (doc: RootNode, oldDoc: RootNode) => void
  /** a slice is drawn and on its pages */
  drawProgressive: (doc: RootNode, oldDoc: RootNode, progress: DrawProgress) => void
  draw: (doc: RootNode, oldDoc: RootNode, redrawn: RedrawnNodes) => void
  flush: () => void
  /** not for a selection that merely moved along with a change of the document */
  flushSelectionLoose: SelectionListener
  flushSelection: SelectionListener
  afterFlush: () => void

  /** the value is absent at first, then what the listener before gave */
  beforePrint: (value: unknown, options: unknown) => unknown
  afterPrint: (value: unknown, options: unknown) => unknown

  textInput: OpenListener
  statusChange: OpenListener
  viewportChange: OpenListener
  transformCopiedJSON: OpenListener
  transformCopiedSlice: OpenListener
  transformPastedJSON: OpenListener
  transformPastedDOM: OpenListener
  transformPastingSelection: OpenListener
  transformDroppedSelection: OpenListener
  /** gives the point in the space of the node that is edited there */
  transformClientCoords: (point: Point, $editor?: ResolvedPos) => Point
  /** a truthy answer leaves the selection undrawn */
  beforeDrawSelection: (selection: MultiSelection, options: object) => unknown
  /** a truthy answer says that the listener drew it */
  drawingSelection: (selection: MultiSelection, options: object) => unknown
  drawSelection: (selection: MultiSelection, options: object) => void
  drawIndicator: () => void
  collabSelectionUpdate: OpenListener
  collabStepApply: OpenListener
  spellLanguagesChange: OpenListener
  spellCheckEnabledChange: OpenListener
  spellCheckChange: OpenListener
  spellingAnalyze: OpenListener
  spellingSuggest: OpenListener
  spellingCorrect: OpenListener
  spellingAdd: OpenListener
  spellingRemove: OpenListener
  spellingIgnore: OpenListener
  spellingPersonal: OpenListener
  dictionaryAdd: OpenListener
  dictionaryRemove: OpenListener
  dictionaryIgnore: OpenListener
  dictionaryInit: OpenListener
}

/**
 * A plugin adds its own events: the subscriptions by `pluginSubscriptions`, the listeners by declaring this
 * module and interface again beside its class.
 */
export interface ViewListeners extends CommonListeners {}

export type ViewEvent = keyof ViewListeners & string

/** Has the events of plugins too. */
export type EventTable = Record<string, AnySubscription> & {
  readonly [Name in ViewEvent]: HandlerList<Parameters<ViewListeners[Name]>>
}

/** What becomes of the listeners' answers. */
const subscriptionTypes: Readonly<Record<keyof CommonListeners, new () => AnySubscription>> = {
  userInfoChange: Subscription,
  localeChange: Subscription,
  destroy: Subscription,
  beforeSetState: Subscription,
  setState: Subscription,
  beforeUpdateState: Subscription,
  updateState: Subscription,
  beforeResetState: Subscription,
  resetState: Subscription,
  masterStateChange: Subscription,
  stateChange: Subscription,
  applyLocalTransform: Subscription,
  localTransform: Subscription,
  beforeTransformStep: Subscription,
  transformStep: Subscription,
  filterTransform: FirstResultSubscription,
  beforeTransform: Subscription,
  transform: Subscription,
  selectionChange: Subscription,
  activeMarkChange: Subscription,
  startDraw: Subscription,
  draw: Subscription,
  drawProgressive: Subscription,
  flushing: Subscription,
  flush: Subscription,
  flushSelection: Subscription,
  flushSelectionLoose: Subscription,
  afterFlush: Subscription,
  beforePrint: PromiseSubscription,
  afterPrint: PromiseSubscription,
  textInput: Subscription,
  statusChange: Subscription,
  viewportChange: Subscription,
  transformCopiedJSON: PipelineSubscription,
  transformCopiedSlice: PipelineSubscription,
  transformPastedJSON: PipelineSubscription,
  transformPastedDOM: PipelineSubscription,
  transformPastingSelection: PipelineSubscription,
  transformDroppedSelection: PipelineSubscription,
  transformClientCoords: PipelineSubscription,
  beforeDrawSelection: FirstResultSubscription,
  drawingSelection: FirstResultSubscription,
  drawSelection: Subscription,
  drawIndicator: Subscription,
  collabSelectionUpdate: Subscription,
  collabStepApply: Subscription,
  spellLanguagesChange: Subscription,
  spellCheckEnabledChange: Subscription,
  spellCheckChange: Subscription,
  spellingAnalyze: FirstResultSubscription,
  spellingSuggest: FirstResultSubscription,
  spellingCorrect: FirstResultSubscription,
  spellingAdd: FirstResultSubscription,
  spellingRemove: FirstResultSubscription,
  spellingIgnore: FirstResultSubscription,
  spellingPersonal: FirstResultSubscription,
  dictionaryAdd: Subscription,
  dictionaryRemove: Subscription,
  dictionaryIgnore: Subscription,
  dictionaryInit: Subscription,
}

export function createEventTable(): EventTable {
  const table: Record<string, AnySubscription> = Object.create(null)
  for (const [name, EventSubscription] of Object.entries(subscriptionTypes)) {
    table[name] = new EventSubscription()
  }
  return table as EventTable
}
