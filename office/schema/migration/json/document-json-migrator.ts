import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import { PageSetup, type PageSetupRecord, pageSetupAttrs } from '../../containers/page-setup.ts'
import { MigrationError } from '../migration-error.ts'
import {
  JsonDocMigrator,
  type JsonMigration,
  type MigrationOptions,
  type StoredDocument,
} from './json-doc-migrator.ts'
import { migrateChartConfig } from './migrate-chart-config.ts'
import { normalizeJsonTable } from './normalize-json-table.ts'
import {
  childrenOf,
  type JsonNode,
  walkJsonTree,
  withAttrs,
  withContent,
} from './walk-json-tree.ts'

/** Raises documents of versions 1 to 6 to version 7. */
export class DocumentJsonMigrator extends JsonDocMigrator {
  override getMigrators(): readonly JsonMigration[] {
    return [ver1to2, doc => ver2to3(doc, this.options), ver3to4, ver4to5, ver5to6, ver6to7]
  }
}

/** The blocks were the root's own children, behind the drawings (`invisible`) if there were any. */
function ver1to2(doc: StoredDocument): StoredDocument {
  const children = childrenOf(doc)
  const hasInvisible = children[0]?.type === 'invisible'
  const [invisible, blocks] = hasInvisible
    ? [children[0]!, children.slice(1)]
    : [{ type: 'invisible' }, children]
  const decorators = ['header', 'footer'].flatMap(name =>
    ['cover', 'even', 'normal'].map(type => ({
      type: name,
      attrs: { type },
      content: [{ type: 'paragraph', attrs: {} }],
    })),
  )
  const pageNumber = {
    type: 'page_num',
    attrs: { type: 'normal' },
    content: [{ type: 'page_num_text' }],
  }
  const root = { type: doc.type, attrs: { schema: 2, type: 'document' } }
  return withContent(root, [
    invisible,
    withContent({ type: 'edit_area' }, blocks),
    { type: 'page_decorate', attrs: {}, content: [...decorators, pageNumber] },
  ])
}

/** The page's size and margins were kept apart from the document, so whoever asks for the migration gives them. */
function ver2to3(doc: StoredDocument, { page_setup }: MigrationOptions): StoredDocument {
  return withAttrs(doc, { ...(page_setup != null && { page_setup }), schema: 3 })
}

function ver3to4(doc: StoredDocument): StoredDocument {
  const given = AttrSpec.computeAttrs(pageSetupAttrs, doc.attrs?.page_setup)
  const setup = given as unknown as PageSetupRecord
  const size = PageSetup.getPageSize(setup)
  const { width } = PageSetup.getPageContentSize(size, PageSetup.getPagePadding(setup))
  const migrated = walkJsonTree(doc, { table: table => normalizeJsonTable(table, width) })
  return withAttrs(migrated, { schema: 4 })
}

// Where `ver1to2` puts them.
/** of `page_decorate` in the root */
const decorationIndex = 2
/** of `page_num` in `page_decorate`, behind three headers and three footers */
const pageNumberIndex = 6

/** The text of the page number got a block around it. */
function ver4to5(doc: StoredDocument): StoredDocument {
  const children = childrenOf(doc)
  const decorators = childrenOf(children[decorationIndex] ?? {})
  const pageNumber = decorators[pageNumberIndex]
  if (!pageNumber) {
    throw new MigrationError(
      'The document of version 4 has no page number after its headers and footers.',
      MigrationError.ERR_MIGRATION_FAILED,
    )
  }
  const block: JsonNode = withContent({ type: 'page_num_block' }, childrenOf(pageNumber))
  const changed = withContent(
    children[decorationIndex]!,
    decorators.toSpliced(pageNumberIndex, 1, withContent(pageNumber, [block])),
  )
  return withAttrs(withContent(doc, children.toSpliced(decorationIndex, 1, changed)), { schema: 5 })
}

function ver5to6(doc: StoredDocument): StoredDocument {
  const migrated = walkJsonTree(doc, { code_block: node => ({ ...node, type: 'paragraph' }) })
  return withAttrs(migrated, { schema: 6 })
}

function ver6to7(doc: StoredDocument): StoredDocument {
  return withAttrs(walkJsonTree(doc, { chart: migrateChartConfig }), { schema: 7 })
}
