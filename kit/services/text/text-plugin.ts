/*
 * Makes a text manager when the plugin is installed, and offers it with its two methods through
 * injection keys, `useI18n` and global properties. All three ways lead to the same manager, so a
 * change of language through one shows in the others.
 */
import type { InjectionKey } from 'vue'
import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { makeInject, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { i18nManager, type TextManagerOptions } from './text-manager.ts'

export interface I18n {
  readonly changeLang: i18nManager['changeLang']
  readonly getText: i18nManager['getText']
  readonly manager: i18nManager
}

export const changeLangSymbol: InjectionKey<I18n['changeLang']> = Symbol('i18n.changeLang')
export const getTextSymbol: InjectionKey<I18n['getText']> = Symbol('i18n.getText')
export const managerSymbol: InjectionKey<i18nManager> = Symbol('i18nManager')

/** Replaced when the plugin is installed: to be called by this name, not kept before that. */
export let useI18n = notInstalled<I18n>('i18n')

export const i18nPlugin = makePlugin({}, (app, options?: TextManagerOptions) => {
  const manager = new i18nManager(options)
  // Bound, because both are handed out without their manager: called alone, they would have no
  // `this` to read texts from.
  const changeLang = manager.changeLang.bind(manager)
  const getText = manager.getText.bind(manager)

  const injectChangeLang = makeInject(app, changeLang, changeLangSymbol)
  const injectGetText = makeInject(app, getText, getTextSymbol)
  const injectManager = makeInject(app, manager, managerSymbol)
  // Only components that are being set up can have anything injected; others get what was installed last.
  useI18n = () => ({
    changeLang: injectChangeLang() ?? changeLang,
    getText: injectGetText() ?? getText,
    manager: injectManager() ?? manager,
  })

  // Comes last: without global properties the installation ends here, and `useI18n` works all the
  // same.
  const properties = getGlobalProperties(app)
  if (!properties) return
  properties.$i18nManager = manager
  properties.$changeLang = changeLang
  properties.$i18n = getText
})

/**
 * Optional, since an app has them only after the plugin found its global properties.
 */
declare module 'vue' {
  interface ComponentCustomProperties {
    $i18nManager?: i18nManager
    $changeLang?: I18n['changeLang']
    $i18n?: I18n['getText']
  }
}
