/*
 * Shows menus as dropdowns of buttons and names the entry chosen last. File and Save open the same
 * menu from renderMenu, so the state of Grid and of the size, kept in the component, is common to
 * both. Pages opens a long menu instead. The menus report a picked entry to choose, while Grid and
 * the sizes have listeners of their own that write their state.
 */
import { defineComponent } from 'vue'
import {
  vButton as Button,
  vMenu as Menu,
  vMenuDivider as MenuDivider,
  vMenuGroup as MenuGroup,
  vMenuItem as MenuItem,
  vMenuSubmenu as MenuSubmenu,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

export const MenusSection = defineComponent({
  name: 'MenusSection',
  data: () => ({ chosen: 'nothing yet', grid: true, size: 'Small' }),
  methods: {
    // The text stays a string even for an entry without a title, which leaves it empty.
    choose(entry: { readonly title?: string }): void {
      this.chosen = entry.title ?? ''
    },
    renderMenu() {
      const entries = () => [
        <MenuItem title="Open" desc="Ctrl+O" />,
        <MenuItem title="Save a copy under another, much longer name" />,
        <MenuItem title="Print" disabled />,
        <MenuDivider />,
        <MenuSubmenu title="Export">
          {{
            default: () => [
              <MenuItem title="Document" />,
              <MenuItem title="Picture" />,
              <MenuSubmenu title="More">
                {{ default: () => <MenuItem title="Plain text" /> }}
              </MenuSubmenu>,
            ],
          }}
        </MenuSubmenu>,
        <MenuSubmenu title="Send to" disabled />,
        <MenuDivider />,
        <MenuItem
          title="Grid"
          type="checkbox"
          selected={this.grid}
          onUpdate:selected={selected => {
            // Stored here because selected is read from grid on the next render.
            this.grid = selected
          }}
        />,
        <MenuItem title="Mixed" type="checkbox" indeterminate />,
        <MenuGroup title="Size" singleSelect>
          {{
            // The stored size is one title, so comparing against it marks one entry: with 'Small'
            // stored, Small is selected and Large isn't.
            default: () =>
              ['Small', 'Large'].map(size => (
                <MenuItem
                  key={size}
                  title={size}
                  type="select"
                  selected={this.size === size}
                  onSelected={() => {
                    this.size = size
                  }}
                />
              )),
          }}
        </MenuGroup>,
      ]
      return (
        <Menu width={220} onItemSelect={this.choose}>
          {{ default: entries }}
        </Menu>
      )
    },
  },
  render() {
    // Thirty entries, Page 1 to Page 30, against a height of 240, so that there is something to
    // scroll.
    const longMenu = () => (
      <Menu height={240} useScrollbar onItemSelect={this.choose}>
        {{
          default: () =>
            Array.from({ length: 30 }, (_, i) => <MenuItem key={i} title={`Page ${i + 1}`} />),
        }}
      </Menu>
    )
    return specimen('A menu with child menus, checkboxes and a choice; a long one', [
      <Button type="dropdown">{{ default: () => 'File', dropdown: this.renderMenu }}</Button>,
      <Button type="split" suffix="main">
        {{ default: () => 'Save', dropdown: this.renderMenu }}
      </Button>,
      <Button type="border-dropdown">{{ default: () => 'Pages', dropdown: longMenu }}</Button>,
      <output>Chosen: {this.chosen}</output>,
    ])
  },
})
