/*
 * Walks the static imports from the engine's entry, reading each module's code as the server
 * delivers it, and checks that none of the late parts is among them.
 */
import { expect, it } from 'vitest'

/**
 * Stopping at a bracket leaves out `import(...)`, which loads later.
 */
const staticImport = /^(?:import|export)\b[^'"(]*?["'](\/[^"'?]+\.tsx?)["']/gm

/** All modules that have to be there before this one runs. */
async function listModules(entry: string): Promise<string[]> {
  const found = new Set([entry])
  // A Set's loop also visits paths added meanwhile, and each only once, so circular imports end.
  for (const path of found) {
    const code = await (await fetch(path)).text()
    for (const [, imported] of code.matchAll(staticImport)) found.add(imported!)
  }
  return [...found]
}

it('shows the first sheet, and copies of it, without what changes workbooks, computes, reads input or draws charts', async () => {
  const modules = await listModules('/sheet/grid/engine/sheet-engine.ts')
  expect(modules).toContain('/sheet/grid/clipboard/copy-paste-plugin.ts')
  const late =
    /\/(?:editing|control|functions|print|chart)\/|formula-(?:engine|plugin)|syntax\/lexer|all-scripts|(?:date|input)-parser|locale-converter/
  expect(modules.filter(path => late.test(path))).toEqual([])
})
