import { type ComponentOptions, defineComponent } from 'vue'
import type { MixinWith } from '#kit/core/mixin.ts'
import type { DataTableHost } from './table-host.ts'

type AnyMethod = (...args: never[]) => unknown

type MethodNames<Members> = {
  [Name in keyof Members]-?: NonNullable<Members[Name]> extends AnyMethod ? Name : never
}[keyof Members]

type Computed<Value> = (() => Value) | { get(): Value; set(value: Value): void }

interface BehaviourOptions<Members> {
  readonly emits?: string[]
  data?(): Partial<Members>
  readonly computed?: { [Name in keyof Members]?: Computed<Members[Name]> }
  readonly watch?: Readonly<Record<string, AnyMethod | { handler: AnyMethod; flush?: 'post' }>>
  readonly methods?: { [Name in MethodNames<Members>]?: Members[Name] }
  created?(): void
  mounted?(): void
  beforeUnmount?(): void
}

/**
 * One behaviour of the table, with the members that it adds. Its `this` is the whole table. Behaviours
 * use each other's members, so their types can't be inferred without going round in a ring: each
 * declares its own, and the cast vouches for them.
 */
export function tableBehaviour<Members>(
  options: BehaviourOptions<Members> & ThisType<DataTableHost>,
): MixinWith<Members> {
  return defineComponent(options as ComponentOptions) as unknown as MixinWith<Members>
}
