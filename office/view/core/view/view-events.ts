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

/**
 * The events of every view, and what their listeners look like. A plugin adds its own: the subscriptions by
 * `pluginSubscriptions`, the listeners by declaring this module and interface again beside its class.
 */
export interface ViewListeners {
  userInfoChange: (info: UserInfo, old: UserInfo) => void
  localeChange: (locale: string, old: string) => void
  destroy: () => void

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

  startDraw: (doc: RootNode, oldDoc: RootNode) => void
  draw: (doc: RootNode, oldDoc: RootNode, redrawn: RedrawnNodes) => void
  drawProgressive: (doc: RootNode, oldDoc: RootNode, progress: DrawProgress) => void
  flushing: () => void
  flush: () => void
  flushSelection: SelectionListener
  flushSelectionLoose: SelectionListener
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

export type ViewEvent = keyof ViewListeners & string

/** Has the events of plugins too. */
export type EventTable = Record<string, AnySubscription> & {
  readonly [Name in ViewEvent]: HandlerList<Parameters<ViewListeners[Name]>>
}

const plainEvents: readonly ViewEvent[] = [
  'userInfoChange',
  'localeChange',
  'destroy',
  'beforeSetState',
  'setState',
  'beforeUpdateState',
  'updateState',
  'beforeResetState',
  'resetState',
  'masterStateChange',
  'stateChange',
  'applyLocalTransform',
  'localTransform',
  'beforeTransformStep',
  'transformStep',
  'beforeTransform',
  'transform',
  'textInput',
  'selectionChange',
  'startDraw',
  'draw',
  'drawProgressive',
  'statusChange',
  'flushing',
  'flush',
  'flushSelection',
  'flushSelectionLoose',
  'afterFlush',
  'activeMarkChange',
  'viewportChange',
  'drawSelection',
  'drawIndicator',
  'collabSelectionUpdate',
  'collabStepApply',
  'spellLanguagesChange',
  'spellCheckEnabledChange',
  'spellCheckChange',
  'dictionaryAdd',
  'dictionaryRemove',
  'dictionaryIgnore',
  'dictionaryInit',
]

const firstResultEvents: readonly ViewEvent[] = [
  'filterTransform',
  'beforeDrawSelection',
  'drawingSelection',
  'spellingAnalyze',
  'spellingSuggest',
  'spellingCorrect',
  'spellingAdd',
  'spellingRemove',
  'spellingIgnore',
  'spellingPersonal',
]

const pipelineEvents: readonly ViewEvent[] = [
  'transformCopiedJSON',
  'transformCopiedSlice',
  'transformPastedJSON',
  'transformPastedDOM',
  'transformPastingSelection',
  'transformDroppedSelection',
  'transformClientCoords',
]

const promiseEvents: readonly ViewEvent[] = ['beforePrint', 'afterPrint']

export function createEventTable(): EventTable {
  const table: Record<string, AnySubscription> = Object.create(null)
  for (const name of plainEvents) table[name] = new Subscription()
  for (const name of firstResultEvents) table[name] = new FirstResultSubscription()
  for (const name of pipelineEvents) table[name] = new PipelineSubscription()
  for (const name of promiseEvents) table[name] = new PromiseSubscription()
  return table as EventTable
}
