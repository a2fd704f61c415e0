import { own } from '#common/own.ts'
import { consoleWarn, isDebug, remind } from '#kit/core/console.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { areKitTextsEjected, getHostText } from '#kit/services/host/host-desktop.ts'
import { loadKitTexts } from './kit-tables.ts'

/** Texts by section and key. */
export type Texts = Readonly<Record<string, Readonly<Record<string, string>>>>

export type TextFn = (code: string) => Texts | Promise<Texts>

export interface TextSource {
  readonly fn: TextFn
  /** What the function is called on. */
  readonly scope: unknown
}

export interface TextManagerOptions {
  /** False: every text is shown as its section and key. */
  active?: boolean
  textsFn?: readonly (TextFn | TextSource)[]
  /** Add the kit's own texts, which win over those of `textsFn`. */
  defaultText?: boolean
  /** Ask the host desktop first. */
  useGlobalTexts?: boolean
}

/** Finds the texts of the kit's components in the language that the application chose. */
export class i18nManager {
  readonly active: boolean
  readonly useGlobalTexts: boolean
  readonly textsFn: TextSource[] = []
  /** The language of `texts`. */
  locale: string | undefined
  texts: Texts = {}
  #changes = 0
  /** The change that `texts` come from. */
  #shownChange = 0

  constructor(options: TextManagerOptions = {}) {
    this.active = options.active ?? true
    this.useGlobalTexts = options.useGlobalTexts ?? true
    for (const source of options.textsFn ?? []) this.registerTextFn(source)

    if (!(options.defaultText ?? true)) return
    if (areKitTextsEjected()) {
      remind(
        'you are using default i18n texts, and eject all i18n string? its weird thought. you can set `defaultText` to false to disable this',
      )
      return
    }
    this.registerTextFn(loadKitTexts)
  }

  registerTextFn(source: TextFn | TextSource): void {
    this.textsFn.push(typeof source === 'function' ? { fn: source, scope: this } : source)
  }

  /** The texts of every source for a language. Later sources win. */
  async getExtraTexts(code: string): Promise<Texts> {
    const answers = await Promise.all(this.textsFn.map(({ fn, scope }) => fn.call(scope, code)))
    return deepMerge<Texts>({}, ...answers)
  }

  /** Components that are already shown keep their texts until they render again. */
  async changeLang(code: string): Promise<void> {
    if (isDebug()) {
      consoleWarn(
        "change the language before any component is mounted; you can wait for it in the router's hook before the first navigation",
      )
    }
    const change = ++this.#changes
    const texts = await this.getExtraTexts(code)
    // A slower answer to an earlier call must not replace the language that was chosen last.
    if (change < this.#shownChange) return
    this.#shownChange = change
    this.texts = texts
    this.locale = code
  }

  getText(section: string, key: string): string {
    const fallback = `${section}:${key}`
    if (!this.active) return fallback
    return this.#hostText(section, key) || (own(own(this.texts, section) ?? {}, key) ?? fallback)
  }

  #hostText(section: string, key: string): string | undefined {
    // Apps without types may give other values: only true counts.
    if (this.useGlobalTexts !== true) return undefined
    return getHostText('_T', section, key) || getHostText('_JSLIBSTR', section, key)
  }
}
