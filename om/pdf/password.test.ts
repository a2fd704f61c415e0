/*
 * Plays through the password dialog as a user would, by keyboard and by button, and checks that it
 * stays until the file opens or another one takes its place. The tests share one viewer, cleared
 * at the end.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { makePdf } from './testing/make-pdf.ts'
import { appears, find, showPdf, stateIs, viewer } from './testing/open-pdf.ts'

afterAll(() => viewer.clear())

const field = () => find<HTMLInputElement>('[orli-id="password-input"] input')
const isOpenAgain = () => vi.waitFor(() => expect(field().disabled).toBe(false))

it('asks for a password until one opens the file', async () => {
  showPdf(await makePdf({ pages: [{}], password: 'secret' }))
  await appears('.om-password-dialog')
  expect(useViewStore().loading).toBe(false)
  expect(find('.label-text').textContent).toBe('Please enter the password to view this file.')
  expect(find('.om-password-dialog .error')).toBeNull()
  // The keys below go to whatever has the focus, so the field must have it first.
  await vi.waitFor(() => expect(document.activeElement).toBe(field()))

  await userEvent.keyboard('wrong{Enter}')
  expect((await appears('.error')).textContent).toBe('Incorrect password. Please try again.')
  // The field has to accept input again before the next keys are sent.
  await isOpenAgain()

  // The refused password is selected, so that typing replaces it.
  await userEvent.keyboard('also wrong')
  expect(field().value).toBe('also wrong')
  await userEvent.click(find('[orli-id="submit-button"]'))
  await isOpenAgain()
  expect(find('.om-password-dialog .error')).not.toBeNull()

  await userEvent.keyboard('secret{Enter}')
  await stateIs(ItemState.SUCCESS)
  expect(find('.om-password-dialog')).toBeNull()
})

it('takes the question away with its file', async () => {
  showPdf(await makePdf({ pages: [{}], password: 'secret' }))
  await appears('.om-password-dialog')
  // The first file's question is still unanswered when the second, which needs no password, is
  // shown.
  showPdf(await makePdf({ pages: [{}] }))
  await stateIs(ItemState.SUCCESS)
  expect(find('.om-password-dialog')).toBeNull()
})
