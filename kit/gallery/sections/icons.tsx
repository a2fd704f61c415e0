import { defineComponent } from 'vue'
import { vIcon as Icon } from '../../index.ts'

/** Every registered icon, as a drawing and as a background picture */
export const IconsSection = defineComponent({
  name: 'IconsSection',
  render() {
    const names = [...(this.$iconManager?.icons.keys() ?? [])].sort()
    return (
      <ul class="icon-table">
        {names.map(name => (
          <li key={name}>
            <Icon name={name} type="svg" />
            <Icon name={name} type="bkg-img" />
            <span>{name}</span>
          </li>
        ))}
      </ul>
    )
  },
})
