/*
 * Names the kinds of notices and registers an icon for each as soon as the module is loaded.
 * `notifyIconName` builds the names both for registering and for looking up, so the two can't
 * drift apart.
 */
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconNotifyTrayIconImportant,
  vIconNotifyTrayIconSuggestion,
  vIconNotifyTrayIconTips,
} from '#kit/core/icon/icon-registry.ts'

/** The kinds of notices, each of which has an icon */
export const NotifyType = {
  Tips: 'tips',
  Suggestion: 'suggestion',
  Important: 'important',
} as const
export type NotifyType = (typeof NotifyType)[keyof typeof NotifyType]

/**
 * "tips" gives "notify-tray-icon-tips".
 */
export function notifyIconName(type: NotifyType): string {
  return `notify-tray-icon-${type}`
}

registerIcon(notifyIconName(NotifyType.Tips), vIconNotifyTrayIconTips)
registerIcon(notifyIconName(NotifyType.Suggestion), vIconNotifyTrayIconSuggestion)
registerIcon(notifyIconName(NotifyType.Important), vIconNotifyTrayIconImportant)
