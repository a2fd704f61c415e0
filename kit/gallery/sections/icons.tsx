import type { FunctionalComponent } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import * as registry from '#kit/core/icon/icon-registry.ts'

export const IconsSection: FunctionalComponent = () => (
  <ul class="icon-table">
    {Object.entries(registry).map(([name, svgIcon]) => (
      <li key={name} class={{ 'on-dark': name.endsWith('White') }}>
        <Icon svgIcon={svgIcon} />
        <span>{name.replace(/^vIcon/, '')}</span>
      </li>
    ))}
  </ul>
)
