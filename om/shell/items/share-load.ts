/**
 * Starts a load once per key; all who ask share it. A failed load is forgotten, so that a network
 * hiccup doesn't last and the next request tries again.
 */
export function shareLoad<Key, Value>(
  loads: Map<Key, Promise<Value>>,
  key: Key,
  start: () => Promise<Value>,
): Promise<Value> {
  const current = loads.get(key)
  if (current) return current
  const load = start()
  loads.set(key, load)
  load.catch(() => loads.delete(key))
  return load
}
