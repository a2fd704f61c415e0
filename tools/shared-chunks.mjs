import { resolve } from 'node:path'
import { projectFolder } from './install.mjs'

/**
 * The bundler's group for modules that are loaded together. A load is a list of modules that the page asks for at
 * one time; they bring what they import. `chunks` has for each file the loads that may take it, small sets first:
 * a module goes to the first file that all its loads may take. So no load waits for what only others need.
 *
 * What only `later` loads need is left to the bundler.
 *
 * Where two files share loads, one for exactly those has to stand before both: then files never need each other.
 */
export function sharedChunks(loads, later, chunks) {
  let knownModules
  let loadsOf
  return {
    // for the bundler's own report
    debugName: 'shared',
    name(id, modules) {
      // Workers are bundled one by one, each with modules of its own.
      if (modules !== knownModules) loadsOf = findLoads({ ...loads, ...later }, modules)
      knownModules = modules
      const needed = loadsOf.get(id)
      if (!needed?.some(load => load in loads)) return null
      const fits = ([, takers]) => needed.every(load => takers.includes(load))
      return Object.entries(chunks).find(fits)?.[0] ?? null
    },
    includeDependenciesRecursively: false,
  }
}

/** For each module, the names of the loads that bring it. */
function findLoads(loads, modules) {
  const found = new Map()
  for (const [load, files] of Object.entries(loads)) {
    for (const id of findImported(files, modules)) found.set(id, [...(found.get(id) ?? []), load])
  }
  return found
}

function findImported(files, modules) {
  const found = new Set()
  const visit = id => {
    // Null for what a build switch leaves out.
    const module = found.has(id) ? null : modules.getModuleInfo(id)
    if (!module) return
    found.add(id)
    // A copy: the bundler uses its lists again.
    for (const imported of [...module.importedIds]) visit(imported)
  }
  for (const file of files) visit(resolve(projectFolder, file))
  return found
}
