import { isDefined } from '#common/is-defined.ts'
import { own } from '#common/own.ts'
import type { ItemTemplate } from '../types/item-config.ts'
import type { ActionState, ActionStates, ToolbarConfig } from '../types/viewer-action.ts'

/** Several actions behind one button. */
export interface ActionGroup extends ToolbarConfig {
  readonly items: readonly string[]
}

export type ToolbarActionOrder = readonly (string | ActionGroup)[]

/** Settings for all items of a type. What is missing is left to whoever reads it. */
export interface TypeTemplate {
  readonly config: ItemTemplate
  readonly toolbarActionOrder?: ToolbarActionOrder | null
  /** bytes; a file must be smaller to be previewed */
  readonly previewableSize?: number | null
  /** lower case; an empty list admits every file */
  readonly previewableExtensions?: readonly string[] | null
}

/** The settings of a type as a host gives them. */
export interface TypeConfig extends Partial<TypeTemplate> {
  /** Short for `config.actions`: whether each action is there. Not read beside `config.actions`. */
  readonly actions?: Readonly<Record<string, boolean>>
}

/** What `type` leaves out comes from `base`, except for the short form of `actions`, which holds for its own type alone. */
export function mergeTypeConfig(type: TypeConfig = {}, base: TypeConfig = {}): TypeTemplate {
  const config: ItemTemplate = compactRecord(type.config)
  const actions = config.actions ?? (type.actions && actionStatesOf(type.actions))
  return {
    config: mergeItemConfig(compactRecord(base.config), actions ? { ...config, actions } : config),
    toolbarActionOrder: type.toolbarActionOrder ?? base.toolbarActionOrder,
    previewableSize: type.previewableSize ?? base.previewableSize,
    previewableExtensions: type.previewableExtensions ?? base.previewableExtensions,
  }
}

/**
 * An item's settings over those of its template. Each field that the item sets, to whatever value,
 * replaces the template's; only actions and custom requesters are merged name by name.
 */
export function mergeItemConfig<Config extends ItemTemplate>(
  template: ItemTemplate,
  config: Config,
): Config {
  return {
    ...template,
    ...config,
    actions: mergeActions(template.actions ?? {}, config.actions ?? {}),
    requestCustomAction: { ...template.requestCustomAction, ...config.requestCustomAction },
  }
}

/** A copy without the fields that are null or missing. */
export function compactRecord<Fields extends object>(
  record: Fields | null | undefined,
): Partial<Fields> {
  const fields = Object.entries(record ?? {}).filter(([, value]) => isDefined(value))
  return Object.fromEntries(fields) as Partial<Fields>
}

function mergeActions(template: ActionStates, actions: ActionStates): ActionStates {
  const merged = Object.entries(actions).map(([name, state]): [string, ActionState] => [
    name,
    { ...own(template, name), ...compactRecord(state) },
  ])
  return { ...compactRecord(template), ...Object.fromEntries(merged) } as ActionStates
}

function actionStatesOf(flags: Readonly<Record<string, boolean>>): ActionStates {
  const states = Object.entries(flags).map(([name, isThere]): [string, ActionState] => [
    name,
    { hidden: !isThere, disabled: !isThere },
  ])
  return Object.fromEntries(states)
}
