import { defineComponent } from 'vue'

/** A line between the entries of a module list */
export const ModuleListDivider = defineComponent({
  name: 'ModuleListDivider',
  render: () => <hr class="module-list-divider" />,
})
