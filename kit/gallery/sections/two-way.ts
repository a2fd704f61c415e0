/** Properties by which a control shows a member of the state and changes it. */
export function twoWay<State extends object, Key extends keyof State>(state: State, key: Key) {
  return {
    modelValue: state[key],
    'onUpdate:modelValue': (value: unknown) => Object.assign(state, { [key]: value }),
  }
}
