import type { FunctionalComponent } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import * as registry from '#kit/core/icon/icon-registry.ts'

/** Each as a drawing and as a background picture */
export const IconsSection: FunctionalComponent = () => (
  <ul class="icon-table">
    {Object.entries(registry).map(([name, svgIcon]) => (
      <li key={name} class={{ 'on-dark': name.endsWith('White') }}>
        <Icon svgIcon={svgIcon} type="svg" />
        <Icon svgIcon={svgIcon} type="bkg-img" />
        <span>{name.replace(/^vIcon/, '')}</span>
      </li>
    ))}
  </ul>
)
