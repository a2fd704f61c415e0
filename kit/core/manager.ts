import { type App, type InjectionKey, inject } from 'vue'
import { getGlobalProperties } from './app-properties.ts'
import { __DEV__ } from './build.ts'
import { consoleError } from './console.ts'

/*
 * A manager is a service that an app has once. Components reach it as a global property (`$name`),
 * through its key, or in their setup through the use-function that these makers give.
 */

/** Provides `value` to the whole app. The function gives it to a component that is being set up. */
export function makeInject<T>(app: App, value: T, key: InjectionKey<T> | symbol | string): () => T {
  const appWide = key as InjectionKey<T>
  app.provide<T, InjectionKey<T>>(appWide, value)
  return () => inject(appWide) as T
}

/** As `makeInject`, and sets the app's global property `name`. */
export function makeManager<T>(
  app: App,
  name: string,
  manager: T,
  key: InjectionKey<T> = makeSymbol<T>(name),
): () => T {
  const useManager = makeInject(app, manager, key)
  const properties = getGlobalProperties(app)
  if (properties) Object.assign(properties, { [name]: manager })
  return useManager
}

/** The description helps to tell keys apart while debugging; other builds do without. */
export function makeSymbol<T = unknown>(description: string): InjectionKey<T> {
  return __DEV__ ? Symbol(description) : Symbol()
}

/** What a use-function is until `plugin` is installed, which puts one in its place that gives the manager. */
export function notInstalled<T>(plugin: string): () => T | undefined {
  return () => {
    consoleError(`you are not install ${plugin} yet, please install it first`)
    return undefined
  }
}
