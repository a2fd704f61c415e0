import { type App, type Component, h, ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import type { OptionEntry } from '../select-option.ts'

/** An option for each text, whose value is the same in small letters. */
export function optionsOf(...labels: readonly string[]): OptionEntry[] {
  return labels.map(label => ({ label, value: label.toLowerCase() }))
}

function prepare(app: App): void {
  document.documentElement.style.overflow = 'hidden'
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(IconManagerPlugin, { iconType: 'svg' })
}

/** A select whose owner passes every value back, with the record of what it emitted. */
export function showSelect(
  select: Component,
  { options: firstOptions, ...props }: Record<string, unknown>,
  initial?: unknown,
) {
  const value = ref(initial)
  const options = ref(firstOptions)
  const emitted: unknown[] = []
  const onValue = (next: unknown) => {
    emitted.push(next)
    value.value = next
  }
  const host = mount(
    () =>
      h(select, {
        ...props,
        options: options.value,
        modelValue: value.value,
        'onUpdate:modelValue': onValue,
      }),
    prepare,
  )
  const field = () => host.querySelector<HTMLInputElement>('input')!
  return { host, field, value, emitted, options }
}

/** The texts of the rows that can be chosen, while the list is open */
export const rows = () =>
  [...document.querySelectorAll('[role=option]')].map(row => row.textContent)
