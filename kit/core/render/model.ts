/* The names of the two-way value that every component of the kit has */

export const componentsProps = {
  /** whatever the component calls it */
  value: (_name?: string): 'modelValue' => 'modelValue',
}

export function getModelPropName(): 'modelValue' {
  return 'modelValue'
}

export function getModelEventName(): 'update:model-value' {
  return 'update:model-value'
}

export function getModelValue<T>(component: { readonly modelValue: T }): T {
  return component.modelValue
}
