import type { ComponentObjectPropsOptions, PropType } from 'vue'

/** Says what a property takes where the framework only knows "an object" or "a function". */
export function definePropType<T>(type: unknown): PropType<T> {
  return type as PropType<T>
}

export function buildProps<Props extends ComponentObjectPropsOptions>(props: Props): Props {
  return props
}
