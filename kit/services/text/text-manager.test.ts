/*
 * Checks the lookup of texts and the loading of languages. Most cases make a manager, wait for
 * `changeLang` and then read with `getText`, since texts only change once every source has
 * answered. Host functions are stubbed as globals. The last case needs no manager: it compares the
 * tables of all languages with the English one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type KitTexts, languageCodes, loadKitTexts } from './kit-tables.ts'
import { i18nManager, type Texts } from './text-manager.ts'

// Development builds remind of the right moment at every change of the language.
beforeEach(() => vi.spyOn(console, 'warn').mockImplementation(() => {}))
// Stubbed globals need their own undoing: a `_T` left behind would answer in later cases, too.
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

async function inLanguage(code: string, options?: ConstructorParameters<typeof i18nManager>[0]) {
  const manager = new i18nManager(options)
  await manager.changeLang(code)
  return manager
}

describe('the text manager', () => {
  it('gives the texts of the chosen language, and section and key for what nobody has', async () => {
    expect(new i18nManager().getText('common', 'close')).toBe('common:close')
    const chinese = await inLanguage('chs')
    expect(chinese.getText('common', 'close')).toBe('关闭')
    expect(chinese.getText('common', 'orlith_account_settings')).toBe('')
    expect(chinese.getText('common', 'logout')).toBe('common:logout')
    // Every plain object inherits `constructor`, so a lookup that didn't stop at own keys would
    // find "Object" here.
    expect(chinese.getText('constructor', 'name')).toBe('constructor:name')
    // A code without a table still becomes the locale, while the texts are English.
    const unknown = await inLanguage('xyz')
    expect([unknown.locale, unknown.getText('common', 'close')]).toEqual(['xyz', 'Close'])
  })

  it('asks the host first, unless told not to', async () => {
    // Each function knows one key: "save" gets past `_T` to `_JSLIBSTR`, and "reset" past both to
    // the kit's own table.
    vi.stubGlobal('_T', (_section: string, key: string) => (key === 'close' ? 'Shut' : ''))
    vi.stubGlobal('_JSLIBSTR', (_section: string, key: string) => (key === 'save' ? 'Keep' : ''))
    const asking = await inLanguage('enu')
    expect(['close', 'save', 'reset'].map(key => asking.getText('common', key))).toEqual([
      'Shut',
      'Keep',
      'Reset',
    ])
    const own = await inLanguage('enu', { useGlobalTexts: false })
    expect(own.getText('common', 'close')).toBe('Close')
    // An inactive manager returns before it asks the host, although both stubs are still in place.
    const inactive = await inLanguage('enu', { active: false })
    expect(inactive.getText('common', 'close')).toBe('common:close')
  })

  it('prefers its own texts to those given at the start, and later sources to its own', async () => {
    const manager = new i18nManager({
      textsFn: [() => ({ common: { close: 'first' }, app: { title: 'Mine' } })],
    })
    // The constructor registers `textsFn` before the kit's tables, and the later source wins key
    // by key: "Close" replaces "first", but "Mine" has no rival.
    await manager.changeLang('enu')
    expect(manager.getText('common', 'close')).toBe('Close')
    expect(manager.getText('app', 'title')).toBe('Mine')
    // Registering loads nothing; the same language has to be chosen again to ask the new source.
    manager.registerTextFn(async () => ({ common: { close: 'late' } }))
    await manager.changeLang('enu')
    expect(manager.getText('common', 'close')).toBe('late')
    expect(manager.getText('common', 'save')).toBe('Save')
  })

  it('keeps the language chosen last, however the loads end', async () => {
    const answers = new Map<string, (texts: Texts) => void>()
    const manager = new i18nManager({
      defaultText: false,
      textsFn: [code => new Promise(resolve => answers.set(code, resolve))],
    })
    // Both calls reach the source before they first wait, so both resolvers are there at once.
    // "ger" is change 1 and "fre" change 2; when "ger" answers last, 1 < 2 and its texts are
    // dropped.
    const slow = manager.changeLang('ger')
    const fast = manager.changeLang('fre')
    answers.get('fre')?.({ common: { close: 'Fermer' } })
    await fast
    answers.get('ger')?.({ common: { close: 'Schließen' } })
    await slow
    expect([manager.locale, manager.getText('common', 'close')]).toEqual(['fre', 'Fermer'])
  })
})

it('has the same keys and placeholders in all 21 languages', async () => {
  const shape = (texts: KitTexts) =>
    Object.entries(texts).flatMap(([section, entries]) =>
      Object.entries<string>(entries).map(([key, text]) => {
        // Sorted, because languages order their words differently: "{1} of {0}" and "{0} of {1}"
        // both give "{0} {1}".
        const fixed = text.match(/\{\d\}|_OSNAME_|<\/?b>/g) ?? []
        return `${section}.${key} ${fixed.sort().join(' ')}`
      }),
    )
  const english = shape(await loadKitTexts('enu'))
  // The comparison below can't notice a key that is gone from every language; this count does, and
  // changes with each key added.
  expect(english).toHaveLength(109)
  expect(languageCodes).toHaveLength(21)
  for (const code of languageCodes) {
    expect(shape(await loadKitTexts(code)), code).toEqual(english)
  }
})
