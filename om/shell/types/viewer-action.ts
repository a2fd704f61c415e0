/**
 * What the viewer itself can do with a file; any other name is a custom action of the host.
 * Operations of an item are reserved under the same names as its custom actions, so each value
 * here is also the name its operation runs under: no custom action can collide with it.
 */
export const ViewerAction = {
  SHARE: 'share',
  EDIT: 'edit',
  PRINT: 'print',
  DOWNLOAD: 'download',
  SEARCH: 'search',
  DETAILED_INFO: 'detailedInfo',
  OPEN_TAB: 'openTab',
  OPEN_EXTERNAL: 'openExternal',
} as const

export type ViewerAction = (typeof ViewerAction)[keyof typeof ViewerAction]

export const viewerActions: ReadonlySet<ViewerAction> = new Set(Object.values(ViewerAction))

export function isViewerAction(name: string): name is ViewerAction {
  return (viewerActions as ReadonlySet<string>).has(name)
}

/** The keys of `record` that name actions of the host, in the record's order. */
export function customActionNames(record: Readonly<Record<string, unknown>>): string[] {
  return Object.keys(record).filter(name => !isViewerAction(name))
}

/** How the toolbar shows an action. */
export interface ToolbarConfig {
  /** "icon" unless given */
  readonly type?: string
  readonly text?: string
  readonly icon?: string
  readonly btnSuffix?: string
}

export interface ActionState {
  readonly hidden?: boolean | null
  readonly disabled?: boolean | null
  readonly toolbarConfig?: ToolbarConfig | null
}

/** Settings by action name, built-in or custom. */
export type ActionStates = Readonly<Record<string, ActionState>>
