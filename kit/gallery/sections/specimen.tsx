import type { VNodeChild } from 'vue'

/** Some components of a kind side by side, under what they have in common. */
export function specimen(title: string, content: VNodeChild, surface?: 'dark') {
  return (
    <div key={title} class="specimen">
      <h3>{title}</h3>
      <div class={['specimen-row', surface]}>{content}</div>
    </div>
  )
}
