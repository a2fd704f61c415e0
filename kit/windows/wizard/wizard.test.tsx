import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { Wizard } from './wizard.tsx'
import { WizardStep } from './wizard-step.tsx'

it('goes where a step leads, and back the way that was taken', async () => {
  const finished = vi.fn()
  const text = (content: string) => ({ default: () => content })
  const steps = () => [
    <WizardStep stepKey="a" nextStepKey="b" preEnterNextStep={() => Promise.resolve('c')}>
      {text('Step A')}
    </WizardStep>,
    <WizardStep stepKey="b">{text('Step B')}</WizardStep>,
    <WizardStep stepKey="c" finished={finished}>
      {text('Step C')}
    </WizardStep>,
  ]
  mount(
    () => <Wizard activeStepKey="a">{{ default: steps }}</Wizard>,
    app => {
      app.use(i18nPlugin)
    },
  )
  const press = (index: number) =>
    userEvent.click([...document.querySelectorAll('.v-wizard-footer .v-btn')].at(index)!)
  await expect.element(page.getByText('Step A')).toBeVisible()
  await press(-1)
  await expect.element(page.getByText('Step C')).toBeVisible()
  await press(0)
  await expect.element(page.getByText('Step A')).toBeVisible()
  await press(-1)
  await expect.element(page.getByText('Step C')).toBeVisible()
  await press(-1)
  expect(finished).toHaveBeenCalledOnce()
})
