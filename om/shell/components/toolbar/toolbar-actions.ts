import { own } from '#common/own.ts'
import { i18nText } from '#om/strings/lookup.ts'
import type { ActionGroup, ToolbarActionOrder } from '../../stores/type-config.ts'
import { isViewerAction, type ToolbarConfig, ViewerAction } from '../../types/viewer-action.ts'
import type { EventBus } from '../../viewer/event-bus.ts'

/** Opening with another application is missing: it shows as a list of applications. */
const ownActions = {
  [ViewerAction.SHARE]: { icon: 'icn-share', text: 'share', event: 'share' },
  [ViewerAction.EDIT]: { icon: 'icn-edit', text: 'edit', event: 'edit' },
  [ViewerAction.PRINT]: { icon: 'icn-print', text: 'print', event: 'print' },
  [ViewerAction.DOWNLOAD]: { icon: 'icn-download', text: 'download', event: 'download' },
  [ViewerAction.SEARCH]: { icon: 'icn-search', text: 'search', event: 'search' },
  [ViewerAction.DETAILED_INFO]: {
    icon: 'icn-info',
    text: 'detailed_info',
    event: 'detailedInfo',
  },
  [ViewerAction.OPEN_TAB]: { icon: 'icn-open-in-new-tab', text: 'open_tab', event: 'openTab' },
} as const

type OwnAction = (typeof ownActions)[keyof typeof ownActions]

const ownAction = (action: string): OwnAction | undefined => own<OwnAction>(ownActions, action)

/** How an action looks unless the host says otherwise. */
export function defaultToolbarConfig(action: string): ToolbarConfig {
  const known = ownAction(action)
  return known ? { icon: known.icon, text: i18nText('toolbar', known.text) } : {}
}

/** Passes on that the user asks for an action. */
export function runAction(bus: EventBus, action: string): void {
  const known = ownAction(action)
  if (known) bus.emit(known.event)
  // A host has put "openExternal" beside the groups, where there is no list to choose from.
  else if (isViewerAction(action)) console.warn(`Unknown action: ${action}`)
  else bus.emit('customAction', action)
}

/** The order without what doesn't show; a group goes with its last action. */
export function visibleOrder(
  order: ToolbarActionOrder,
  isVisible: (action: string) => boolean,
  hasOpeners: boolean,
): ToolbarActionOrder {
  const showsInGroup = (action: string): boolean =>
    action === ViewerAction.OPEN_EXTERNAL ? hasOpeners : isVisible(action)
  return order.flatMap((entry): (string | ActionGroup)[] => {
    if (typeof entry === 'string') return isVisible(entry) ? [entry] : []
    const items = entry.items.filter(showsInGroup)
    return items.length > 0 ? [{ ...entry, items }] : []
  })
}
