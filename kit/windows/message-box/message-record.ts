import type { ButtonType } from '#kit/core/button/button-types.ts'

/** An answer names the button that was pressed. "leftCustom" is a further one, such as "Don't save". */
export type ButtonSlot = 'leftCustom' | 'cancel' | 'confirm'

/** A button's properties, and its text: without one there is no button. */
export interface MessageButton {
  readonly text?: string | null
  readonly type?: ButtonType
  readonly suffix?: string
  readonly disabled?: boolean
  readonly [property: string]: unknown
}

export type MessageButtons = { readonly [slot in ButtonSlot]?: MessageButton }

export interface MessageProgress {
  readonly title?: string
  readonly percent?: number | string
  readonly percentText?: string
  readonly info?: string
  readonly wait?: boolean
}

/** What a message box shows */
export interface MessageRecord {
  readonly title?: string
  readonly msg?: string
  readonly type?: 'normal' | 'progress' | 'password'
  readonly buttons?: MessageButtons
  readonly progress?: MessageProgress
  readonly iconCls?: string
  /** px */
  readonly width?: number
  readonly height?: number
  /** The message is markup. */
  readonly useHtml?: boolean
  /** Deprecated: `useHtml`. */
  readonly isHtmlContent?: boolean
}

const slots: readonly ButtonSlot[] = ['leftCustom', 'cancel', 'confirm']

/** Later records win, member by member. A text of null takes a button away. */
export function mergeButtons(...records: readonly (MessageButtons | undefined)[]): MessageButtons {
  const merge = (slot: ButtonSlot) => {
    const members = records.flatMap(record => Object.entries(record?.[slot] ?? {}))
    return Object.fromEntries(members.filter(([, value]) => value !== undefined))
  }
  return Object.fromEntries(slots.map(slot => [slot, merge(slot)]))
}

type Texts = (key: string) => string

/** The buttons of every kind: the key of a text, or that and the look (`suffix`); null for no button */
const kinds = {
  alert: { cancel: null, confirm: ['apply', 'main'] },
  confirm: { cancel: 'cancel', confirm: ['apply', 'main'] },
  confirmDelete: { cancel: 'cancel', confirm: ['delete', 'red'] },
  confirmLostChange: { leftCustom: 'dont_save', cancel: 'cancel', confirm: ['save', 'main'] },
  progress: { cancel: 'cancel', confirm: ['hide', 'main'] },
  wait: { cancel: null, confirm: null },
  password: { cancel: 'cancel', confirm: ['submit', 'red'] },
} as const

export type MessageKind = keyof typeof kinds

export function buttonsOfKind(kind: MessageKind, texts: Texts): MessageButtons {
  const { cancel, confirm, ...more } = kinds[kind]
  const left = 'leftCustom' in more ? more.leftCustom : null
  return {
    leftCustom: { text: left && texts(left) },
    cancel: { text: cancel && texts(cancel) },
    confirm: confirm ? { text: texts(confirm[0]), suffix: confirm[1] } : { text: null },
  }
}

/** What the buttons have where nothing else is said of them, neither by the kind nor by the box or the record. */
export function usualButtons(texts: Texts): MessageButtons {
  return {
    leftCustom: { type: 'footbar', suffix: 'cancel', text: null },
    cancel: { type: 'footbar', suffix: 'cancel', text: texts('cancel') },
    confirm: { type: 'footbar', suffix: 'main', text: texts('apply') },
  }
}

/** What the bar shows: beside it stands the percentage, or `percentText` as long as that is 0. */
export function progressOf({ percent, percentText, ...texts }: MessageProgress): MessageProgress {
  const value = Math.max(0, Math.min(100, Number(percent) || 0))
  return { ...texts, percent: value, percentText: value === 0 ? percentText : `${value}%` }
}
