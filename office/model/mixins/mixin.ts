import { emptyObject } from '../values/empty.ts'
import { noop } from '../values/functions.ts'
import type { AnyClass } from './self-property-name.ts'

// These tools change classes after they are defined, as the engine's modules load. A class's members are
// those of its prototype, which all instances inherit; a class field of the same name would hide them,
// so classes that are extended this way declare getters only.

/** Copies the source's own members, accessors included; refuses to replace an own one. */
export function mixinMembers<S extends object>(target: object, source: S): S {
  for (const name of Object.getOwnPropertyNames(source)) {
    if (Object.hasOwn(target, name)) {
      throw new Error(`Trying to mixin duplicated member ${name}.`)
    }
    Object.defineProperty(target, name, Object.getOwnPropertyDescriptor(source, name)!)
  }
  return source
}

export function mixinClassMembers<T extends object, S extends object>(
  type: AnyClass<T>,
  source: S & ThisType<T & S>,
): S {
  return mixinMembers(type.prototype, source)
}

export function mixinProperty(type: AnyClass, name: string, property: PropertyDescriptor): void {
  Object.defineProperty(type.prototype, name, { ...property, configurable: true })
}

export function mixinValue(type: AnyClass, name: string, value: unknown): void {
  mixinProperty(type, name, { value, writable: true })
}

/**
 * Sets a default member. What `force` replaces:
 * - true: any member of that name
 * - absent: one that the class inherits, but not its own
 * - false: none
 */
export function mixin(type: AnyClass, name: string, value: unknown, force?: boolean): void {
  const members: object = type.prototype
  const taken = force === false ? name in members : Object.hasOwn(members, name)
  if (force || !taken) mixinValue(type, name, value)
}

export function mixinSetterGetter<T extends object>(
  type: AnyClass<T>,
  name: string,
  setter?: ((this: T, value: never) => void) | null,
  getter?: ((this: T) => unknown) | null,
): void {
  mixinProperty(type, name, {
    get: getter ?? undefined,
    set: (setter as ((value: unknown) => void) | null | undefined) ?? undefined,
  })
}

export function mixinSetter<T extends object>(
  type: AnyClass<T>,
  name: string,
  setter: (this: T, value: never) => void,
): void {
  mixinSetterGetter(type, name, setter)
}

export function mixinGetter<T extends object>(
  type: AnyClass<T>,
  name: string,
  getter: (this: T) => unknown,
): void {
  mixinSetterGetter(type, name, null, getter)
}

/** A getter that gives this very value on every read. */
export function mixinGetterValue(type: AnyClass, name: string, value: unknown): void {
  mixinGetter(type, name, () => value)
}

export interface MixinFunctionOptions {
  /** the new function gets the one it covers as its first argument */
  readonly use_super?: boolean
}

/** Puts a method on `target`, a class's prototype. */
export function mixinFunction<T extends object>(
  target: T,
  name: string,
  f: (this: T, ...args: never[]) => unknown,
  options: MixinFunctionOptions = emptyObject,
): T {
  const value = options.use_super ? withSuper(f, findCovered(target, name)) : f
  // Defined, not assigned: an accessor of that name would refuse or swallow the function.
  Object.defineProperty(target, name, { value, writable: true, configurable: true })
  return target
}

type AnyFunction = (...args: never[]) => unknown

function withSuper(f: AnyFunction, covered: AnyFunction): AnyFunction {
  return function (this: unknown, ...args: unknown[]) {
    return Reflect.apply(f, this, [covered, ...args])
  }
}

function findCovered(target: object, name: string): AnyFunction {
  for (let owner: object | null = target; owner; owner = Object.getPrototypeOf(owner)) {
    const member = Object.getOwnPropertyDescriptor(owner, name)
    if (member) return typeof member.value === 'function' ? member.value : noop
  }
  return noop
}
