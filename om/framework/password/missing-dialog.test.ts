/*
 * Checks that a locked PDF ends in the fail state, with one logged error, when the password dialog
 * can't be loaded.
 */
import { expect, it, vi } from 'vitest'
import { makePdf } from '#om/pdf/testing/make-pdf.ts'
import { showPdf, stateIs } from '#om/pdf/testing/open-pdf.ts'
import { ItemState } from '#om/shell/types/item-state.ts'

// The getter throws only when the component is read, not while the mock is made.
vi.mock('./password-dialog.tsx', () => ({
  get OMPasswordDialog() {
    throw new Error('The network is gone.')
  },
}))

it('gives a locked file up when nobody can be asked for its password', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  showPdf(await makePdf({ pages: [{}], password: 'secret' }))
  await stateIs(ItemState.FAIL)
  expect(log).toHaveBeenCalledOnce()
})
