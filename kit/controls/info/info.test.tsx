import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#kit/core/testing/mount.ts'
import { AdvancePanelGrid } from './advance-panel-grid.tsx'
import { Whitetip } from './whitetip.tsx'

it('sorts its rows by click and key, and leaves other columns alone', async () => {
  const columns = [
    { field: 'size', title: 'Size', sort: { disable: false, defaultOrder: 'DESC' as const } },
    { field: 'name', title: 'Name', sort: {} },
  ]
  const data = [
    { name: 'a', size: 2 },
    { name: 'b', size: 10 },
    { name: { html: '<i onclick="alert(1)">c</i>' }, size: 2 },
  ]
  const host = mount(() => <AdvancePanelGrid columns={columns} data={data} />)
  const rows = () => [...host.querySelectorAll('.table-row')].map(row => row.textContent).join()
  await userEvent.click(page.getByText('Name'))
  expect(rows()).toBe('a,b,c')
  await userEvent.click(page.getByText('Size'))
  expect(rows()).toBe('b,a,c')
  await userEvent.keyboard('{Enter}')
  expect(rows()).toBe('a,c,b')
  expect(host.querySelector('[onclick]')).toBeNull()
})

it('keeps the action of a row in view that is sorted to another place', async () => {
  const columns = [{ field: 'size', title: 'Size', sort: { disable: false } }]
  const action = ({ activate }: { readonly activate: () => void }) => (
    <button type="button" onClick={activate} />
  )
  const host = mount(() => (
    <AdvancePanelGrid columns={columns} data={[{ size: '2' }, { size: '1' }]}>
      {{ 'row-hover-action': action }}
    </AdvancePanelGrid>
  ))
  host.querySelector<HTMLElement>('.table-row button')!.click()
  await userEvent.click(page.getByText('Size'))
  expect(host.querySelector('.keep-activate')?.textContent).toBe('2')
})

it('explains by the pointer, also with what its slot holds', async () => {
  const host = mount(() => (
    <Whitetip content={false} delay={0}>
      {{ default: () => 'Rich explanation' }}
    </Whitetip>
  ))
  await userEvent.hover(host.querySelector('.v-whitetip-wrapper')!)
  await expect.element(page.getByText('Rich explanation').nth(1)).toBeVisible()
})
