import type { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import type { CurrentState, KnownDocument, StoredState } from '#office/layout/viewer/doc-engine.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'

/** What the entry of an engine offers besides the engine itself. */
export interface DocEngineEntry {
  /** Gets measuring started, which saves the first text some time. To be called after the page's fonts have come. */
  prepareMeasuring(): void
  /** Makes what loads the rules for the scripts in one document, such as Arabic or Thai. */
  createScripts(): ScriptLoader
  /** Loads what only text beyond Latin letters needs, if the document's JSON has any. */
  prepareText(scripts: ScriptLoader, json: string): Promise<void>
  /** Brings the document to the current version, and loads what only such documents need. */
  prepareDocument(state: StoredState): Promise<CurrentState>
  /**
   * Reads the document in steps, so that making the engine takes no time. Parts of a top that was read
   * before are used again.
   */
  readDocument(json: NodeJson, top?: KnownDocument): Generator<void, RootNode>
}
