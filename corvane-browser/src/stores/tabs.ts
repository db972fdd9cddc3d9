/**
 * The stored tabs. The browser shows only one page at a time and has no list of tabs. The database is kept in case a
 * list of tabs is added.
 */
import {
  type Database,
  type DatabaseDescriptor,
  int,
  openDatabase,
  optional,
  type Records,
  type RecordType,
} from '@/platform/database';
import { getUniqID } from '../base/formats';
import { checkAndParseSiteRef, type SiteRef } from '../base/urls';
import { type Site, siteFields } from './sites';

const Schemas = [
  {
    name: 'State',
    primaryKey: 'id',
    /** `index` is the index of the current tab in `tabs`. */
    fields: { id: 'int', index: int(0), tabs: { list: 'StateItem' } },
  },
  {
    name: 'StateItem',
    primaryKey: 'id',
    fields: {
      id: 'text',
      url: optional('text'),
      ...siteFields,
      update_at: optional('text', ''),
      canGoBack: optional('bool', false),
      canGoForward: optional('bool', false),
      position: int(0),
    },
  },
] as const satisfies readonly RecordType[];

type TabsDatabase = Database<Records<typeof Schemas>>;
type StateItem = Records<typeof Schemas>['StateItem'];

const descriptor = {
  Schemas,
  SchemaRef: 'State',
  path: 'State.realm',
  schemaVersion: 1,
} satisfies DatabaseDescriptor<typeof Schemas>;

/**
 * The lookup and the `index` setter both use this key, so the database holds at most one `State`
 * row.
 */
const ROW_ID = 1;
const findRow = (db: TabsDatabase) => db.objectForKey('State', ROW_ID);

/** A tab in memory. Changes are stored only by `save`. */
export class TabModel {
  title = '';
  description = '';
  canGoBack = false;
  canGoForward = false;
  favicons: Site['favicons'] = [];
  images: Site['images'] = [];
  position?: number;
  private ownUrl: string | null = null;

  constructor(
    private readonly database: TabsDatabase,
    private readonly siteRefs: readonly SiteRef[],
    readonly id = getUniqID(),
  ) {}

  get url(): string | null {
    return this.ownUrl;
  }

  set url(url: string | null) {
    this.ownUrl = url ? checkAndParseSiteRef(url, this.siteRefs) : '';
  }

  /**
   * Computed at each read, so `save` stores the time of saving. There is no setter, so
   * `State.tabs` must not include this field in its `Object.assign`, which would throw.
   */
  get update_at() {
    return new Date().toISOString();
  }

  get db() {
    return findRow(this.database);
  }

  get item() {
    return this.database.objectForKey('StateItem', this.id);
  }

  save() {
    const { id, url, title, description, canGoBack, canGoForward, favicons, images, position, update_at } = this;
    const tab = { id, url, title, description, canGoBack, canGoForward, favicons, images, position, update_at };
    this.database.write(() => {
      // Must be read before the item is saved, since afterwards it exists. Only a new item is
      // linked to the row; linking an existing one again would list it twice. Without a row, the
      // item is stored but belongs to no list.
      const isNew = !this.item;
      const stored = this.database.save('StateItem', tab);
      const row = this.db;
      if (isNew && row) this.database.update(row, { tabs: [...row.tabs, stored] });
    });
  }
}

let siteRefs: readonly SiteRef[] = [];

export const State = {
  /** Known sites, which aren't stored in the database. */
  dapps: [] as readonly unknown[],

  init() {
    if (!State.db) State.add();
    return State;
  },

  get db() {
    return findRow(openDatabase(descriptor));
  },

  get index(): number {
    return State.db?.index ?? 0;
  },

  // Creates the row if there is none. Only the index is given, so an existing row keeps its tabs.
  set index(index: number) {
    const db = openDatabase(descriptor);
    db.write(() => db.save('State', { id: ROW_ID, index }));
  },

  // Follows the order of the stored list, not `position`. Undefined if there is no row or the
  // index is beyond the list.
  get tab(): StateItem | undefined {
    return State.db?.tabs[State.index];
  },

  get tabs(): TabModel[] {
    const stored = [...(State.db?.tabs ?? [])].sort((one, other) => one.position - other.position);
    return stored.map(({ id, url, title, description, canGoBack, canGoForward, favicons, images, position }) => {
      const fields = { url, title, description, canGoBack, canGoForward, favicons, images, position };
      // `Object.assign` calls the `url` setter, so a stored null becomes ''. Each read of `tabs`
      // builds new models, so a change is lost unless that same model is saved.
      return Object.assign(new TabModel(openDatabase(descriptor), siteRefs, id), fields);
    });
  },

  /** Sets the referral codes for tabs that are created from now on. */
  siteRefs(refs: readonly SiteRef[]) {
    siteRefs = refs;
  },

  /** Adds a tab and makes it the current one. */
  add(url: string | null = null): TabModel {
    const db = openDatabase(descriptor);
    const tab = new TabModel(db, siteRefs);
    tab.url = url;
    db.write(() => {
      // The order of these steps matters. The position is the number of tabs before the new one,
      // setting the index creates a missing row, and `save` needs that row to link the tab. With
      // one tab stored, the new one gets position 1 and index 1.
      tab.position = State.db?.tabs.length ?? 0;
      State.index = tab.position;
      tab.save();
    });
    return tab;
  },

  async remove(id: string) {
    const db = openDatabase(descriptor);
    const tab = db.objectForKey('StateItem', id);
    if (tab) db.write(() => db.delete(tab));
  },

  async updatePosition() {
    // Numbers the tabs from 0 in their sorted order: positions 0, 2 and 5 become 0, 1 and 2.
    // Saving also renews the time of each tab.
    for (const [position, tab] of State.tabs.entries()) Object.assign(tab, { position }).save();
  },

  cleanCurrentTab() {
    const db = openDatabase(descriptor);
    const { tab } = State;
    // Leaves out id and position, so the tab keeps its place. The update goes to the record and
    // not through `TabModel`, so the URL is stored as null instead of ''.
    const empty = {
      url: null,
      title: '',
      description: '',
      favicons: [],
      images: [],
      canGoBack: false,
      canGoForward: false,
    };
    if (tab) db.write(() => db.update(tab, empty));
  },

  deleteAll() {
    const db = openDatabase(descriptor);
    // Removes the row as well, so `index` falls back to 0 and there is no current tab until `add`
    // or `init` creates one.
    db.write(() => {
      db.delete(db.objects('StateItem'));
      db.delete(db.objects('State'));
    });
  },
};
