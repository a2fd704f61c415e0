import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { FileButton } from './file-button.tsx'

it('tells of the chosen files and of their names, and takes both back', async () => {
  const names = ref<string | string[]>('')
  const told: unknown[] = []
  const listeners = {
    onFiles: (files: File[]) => told.push(files.length),
    onChange: (value: unknown) => told.push(value),
    'onUpdate:fileName': (value: string | string[]) => {
      names.value = value
    },
  }
  const host = mount(
    () => <FileButton multiple clearable fileName={names.value} {...listeners} />,
    app => {
      app.use(i18nPlugin)
    },
  )
  const files = ['a.txt', 'b.txt'].map(name => new File(['text'], name))
  await userEvent.upload(host.querySelector<HTMLElement>('[type=file]')!, files)
  await expect.element(page.getByRole('textbox')).not.toHaveValue('')
  await userEvent.click(host.querySelector('.clear-icon')!)
  expect(told).toEqual([2, ['a.txt', 'b.txt'], '', 0])
})
