/*
 * Mounts wizards in a real browser and drives them by clicks, keys and changed state, then checks
 * what is visible. Moves wait for hooks and for Vue's next tick, so most checks retry until the
 * page has caught up. The first tests use a wizard alone, a later one puts a small host around it,
 * and the last opens it in a window through the manager.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, reactive, ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { provide } from '#kit/core/provide.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { type WindowManager, WindowManagerPlugin } from '../manager/window-manager.ts'
import { Wizard } from './wizard.tsx'
import { WizardStep } from './wizard-step.tsx'
import { WizardWindow } from './wizard-window.tsx'

// Step A names b as its next step, but its hook answers c, which wins. Step C names no previous
// step, so its back button relies on the key remembered from the way there.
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
  // Counts from the end for the way forward: -1 is the last button on each page, while 0 on step C
  // is the back button.
  const press = (index: number) =>
    userEvent.click([...document.querySelectorAll('.v-wizard-footer .v-btn')].at(index)!)
  await expect.element(page.getByText('Step A')).toBeVisible()
  await press(-1)
  await expect.element(page.getByText('Step C')).toBeVisible()
  await press(0)
  await expect.element(page.getByText('Step A')).toBeVisible()
  await press(-1)
  await expect.element(page.getByText('Step C')).toBeVisible()
  // Step C has no next step, so the same button now finishes instead of moving.
  await press(-1)
  expect(finished).toHaveBeenCalledOnce()
})

// The slot replaces the usual footer, so its button asks the step to move even where the usual one
// would finish. With no key to go to, the move ends without a change.
it('stays at its last step when an own button asks for the next one', async () => {
  const slots = {
    default: () => <WizardStep stepKey="a">{{ default: () => 'Step A' }}</WizardStep>,
    footer: ({ toNextStep }: { toNextStep(): void }) => (
      <button type="button" onClick={toNextStep}>
        Go
      </button>
    ),
  }
  mount(
    () => <Wizard activeStepKey="a">{slots}</Wizard>,
    app => {
      app.use(i18nPlugin)
    },
  )
  await userEvent.click(page.getByText('Go'))
  // Step A is visible from the start, so the check would pass before the move had run; the pause
  // gives it time to end.
  await new Promise(resolve => setTimeout(resolve, 50))
  await expect.element(page.getByText('Step A')).toBeVisible()
})

it('shows a step that comes together with the key that leads to it', async () => {
  const state = reactive({ keys: ['a'], active: 'a' })
  const steps = () =>
    state.keys.map(key => (
      <WizardStep key={key} stepKey={key}>
        {{ default: () => `Step ${key}` }}
      </WizardStep>
    ))
  mount(
    () => <Wizard activeStepKey={state.active}>{{ default: steps }}</Wizard>,
    app => {
      app.use(i18nPlugin)
    },
  )
  // Both change in one go: the wizard looks for b before that step has been added, and shows it
  // once it is.
  Object.assign(state, { keys: ['a', 'b'], active: 'b' })
  await expect.element(page.getByText('Step b')).toBeVisible()
  await expect.element(page.getByText('Step a')).not.toBeVisible()
  expect(document.querySelector('.v-wizard-footer .v-btn')).not.toBeNull()
  // Removing the current step leaves the wizard without one, and the footer then has no button to
  // draw.
  state.keys = []
  await vi.waitFor(() => expect(document.querySelector('.v-wizard-footer .v-btn')).toBeNull())
})

it('tells its window when a headline leaves that only a later page has', async () => {
  const onHeadlineIntersection = vi.fn()
  // Offers just one of the methods a wizard may call on its host; the others are optional.
  const Host = defineComponent({
    mixins: [provide('wizard-window')],
    methods: { onHeadlineIntersection },
    render() {
      return this.$slots.default?.()
    },
  })
  const steps = () => [
    <WizardStep stepKey="a" headline={false} />,
    <WizardStep stepKey="b" headline="Folder" />,
  ]
  const active = ref('a')
  mount(
    () => (
      <Host>
        {{ default: () => <Wizard activeStepKey={active.value}>{{ default: steps }}</Wizard> }}
      </Host>
    ),
    app => {
      app.use(i18nPlugin)
    },
  )
  await expect.element(page.getByText('Folder')).not.toBeInTheDocument()
  // Drops earlier calls, so that the last check counts only those made after the change to step b.
  onHeadlineIntersection.mockClear()
  active.value = 'b'
  await expect.element(page.getByText('Folder')).toBeVisible()
  await vi.waitFor(() => expect(onHeadlineIntersection).toHaveBeenCalled())
})

// Enter presses the start button, which goes away with the welcome page. The window takes the
// focus back when the step changes, so the Escape at the end still closes it.
it('keeps the keyboard in its window when the button that was pressed goes', async () => {
  const headline = ref('Folder')
  const steps = () => [
    <WizardStep stepKey="a" type="welcome" headline="Hello" nextStepKey="b" />,
    <WizardStep stepKey="b" headline={headline.value}>
      {{ default: () => 'Step B' }}
    </WizardStep>,
  ]
  const wizard = () => <Wizard activeStepKey="a">{{ default: steps }}</Wizard>
  const Setup = () => <WizardWindow title="Setup">{{ default: wizard }}</WizardWindow>
  let manager: WindowManager | undefined
  mount(
    () => undefined,
    app => {
      app.use(AlignManagerPlugin).use(i18nPlugin).use(WindowManagerPlugin)
      manager = app.config.globalProperties.$windowManager
    },
  )
  manager?.openModalWindow(Setup)
  // Enter works only on the focused button, so the test waits for the window to have placed the
  // focus.
  await vi.waitFor(() => expect(document.activeElement).toHaveClass('v-btn'))
  await expect.element(page.getByRole('dialog', { name: 'Setup - Hello' })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Step B')).toBeVisible()
  await expect.element(page.getByRole('dialog', { name: 'Setup - Folder' })).toBeVisible()
  // Changes the headline while its page stays open; the dialog's name has to follow without a
  // move.
  headline.value = 'Target'
  await expect.element(page.getByRole('dialog', { name: 'Setup - Target' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Step B')).not.toBeInTheDocument()
})
