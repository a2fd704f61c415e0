import type { EditorView } from './editor-view.ts'
import type { UserInfo, ViewHook, ViewMode, ViewOptions, Viewport } from './view-options.ts'

/** The options that a view was made with, its user and its language. */
export class ViewSettings {
  readonly #view: EditorView
  readonly options: ViewOptions
  readonly mode: ViewMode
  userInfo: UserInfo
  locale: string
  readonly hook: ViewHook
  readonly enableBreakLineHook: boolean

  constructor(view: EditorView, options: ViewOptions) {
    this.#view = view
    const hook = { render: {}, redraw: {}, change: {}, event: {}, ...options.hook }
    this.options = { ...options, hook }
    this.mode = options.mode ?? 'editor'
    this.userInfo = options.userInfo ?? { id: 0 }
    this.locale = options.locale ?? 'en_US'
    this.hook = hook
    this.enableBreakLineHook = options.enableBreakLineHook ?? false
  }

  getMode(): ViewMode {
    return this.mode
  }

  getUserId(): number {
    return this.userInfo.id
  }

  getUserName(): string {
    return this.userInfo.name ?? ''
  }

  getUserInfo(): UserInfo {
    return this.userInfo
  }

  setUserInfo(info: UserInfo): void {
    const old = this.userInfo
    this.userInfo = info
    if (info.id === old.id && info.name === old.name) return
    this.#view.dispatchEvent('userInfoChange', info, old)
  }

  getLocale(): string {
    return this.locale
  }

  setLocale(locale: string): void {
    const old = this.locale
    this.locale = locale
    if (locale !== old) this.#view.dispatchEvent('localeChange', locale, old)
  }

  getOption<Key extends keyof ViewOptions>(key: Key): ViewOptions[Key] {
    return this.options[key]
  }

  /** `text` is what shows when the app doesn't translate. */
  translate(namespace?: string, key?: string, text?: string): string {
    return this.options.translate?.(namespace, key, text) ?? text ?? ''
  }

  getViewport(): Viewport {
    const given = this.options.getViewport?.()
    if (given) return given
    // The size of slides, in px; texts have none.
    const right = this.#view.doc.getAttrValue<number>('cx') || 0
    const bottom = this.#view.doc.getAttrValue<number>('cy') || 0
    return { left: 0, top: 0, right, bottom }
  }

  /** Viewers have no plugin for permissions: their documents can be looked at, and nothing else. */
  isPermission(name: string): boolean {
    const plugin = this.#view.getPlugin('permission')
    return plugin ? plugin.isPermission(name) : name === 'previewable'
  }

  isWritable(): boolean {
    return this.isPermission('writable')
  }

  isCommentable(): boolean {
    return this.isPermission('commentable')
  }

  /** False in viewers, although they show the document: see `isPermission`. */
  isReadable(): boolean {
    return this.isPermission('readable')
  }
}
