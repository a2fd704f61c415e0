/*
 * Plays through `PasswordValidator` with the real stores and items whose answers the test holds
 * back. A test answers `needPassword`, waits for the dialog's config to appear, then acts as the
 * dialog by calling its `validator` or `onClose`. Holding answers back lets a test put events in
 * an awkward order.
 */
import { expect, it } from 'vitest'
import { useViewStore } from '#om/shell/stores/view.ts'
import { createPasswordDialogStore } from './password-store.ts'
import { type PasswordAttempt, PasswordValidator } from './password-validator.ts'

/**
 * The tests share one store, so each has to leave `config` null, or the next one's wait would end
 * too early.
 */
const useStore = createPasswordDialogStore('test-password')

/** A locked item whose answers the test gives when it wants to. */
function lockedItem() {
  // One resolver per call of `needPassword`, in order, so the length tells how often the item was
  // asked.
  const answers: ((attempt: PasswordAttempt | null) => void)[] = []
  const needPassword = () =>
    new Promise<PasswordAttempt | null>(resolve => {
      answers.push(resolve)
    })
  return { needPassword, answers }
}

it('gives up when the user closes the dialog', async () => {
  const { needPassword, answers } = lockedItem()
  const isOpen = new PasswordValidator(useStore).validatePassword({ needPassword })
  // Already there without waiting, as `validatePassword` asks the item before its first pause.
  answers[0]!(async () => false)
  await expect.poll(() => useStore().config).not.toBeNull()
  useStore().config!.onClose()
  expect(await isOpen).toBe(false)
  expect(useStore().config).toBeNull()
})

it('has the spinner wait for the file once a password has opened it', async () => {
  const { needPassword, answers } = lockedItem()
  const isOpen = new PasswordValidator(useStore).validatePassword({ needPassword })
  answers[0]!(async () => true)
  await expect.poll(() => useStore().config).not.toBeNull()
  expect(useViewStore().loading).toBe(false)
  const trial = useStore().config!.validator('right')
  await expect.poll(() => answers.length).toBe(2)
  // After every attempt the item is asked again; null says that it needs no password now.
  answers[1]!(null)
  expect([await trial, await isOpen]).toEqual([true, true])
  expect([useViewStore().loading, useStore().config]).toEqual([true, null])
})

it('does not let the late answer for one file get in the way of the next file', async () => {
  const validator = new PasswordValidator(useStore)
  const first = lockedItem()
  const second = lockedItem()
  void validator.validatePassword(first)
  first.answers[0]!(async () => true)
  await expect.poll(() => useStore().config).not.toBeNull()
  const lateAttempt = useStore().config!.validator('secret')

  validator.switchStateIdle()
  const isOpen = validator.validatePassword(second)
  // The late attempt finds another id in place, so it neither asks the first item again nor
  // touches the second file's pending question.
  await lateAttempt
  second.answers[0]!(async password => password === 'second')
  await expect.poll(() => useStore().config).not.toBeNull()
  const trial = useStore().config!.validator('second')
  await expect.poll(() => second.answers.length).toBe(2)
  second.answers[1]!(null)
  expect(await trial).toBe(true)
  expect(await isOpen).toBe(true)
})
