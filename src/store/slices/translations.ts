/** The languages that the user can choose in the settings. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { logError } from '@/config/logging';
import { LANGUAGES_STORAGE } from '@/config/storageKeys';
import { t } from '@/i18n/translator';
import { CmsClient } from '@/services/cms/CmsClient';
import type { LanguageOption } from '@/services/cms/parseTranslations';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import type { AppThunk } from '../thunk';

export interface TranslationsState {
  /** The languages as options of an action sheet. The first option is "Cancel", which has no `key`. */
  languages: readonly Partial<LanguageOption>[];
  loading: boolean;
}

const initialState: TranslationsState = { languages: [], loading: false };

/** @public */
export const Types = { LOAD_LANGUAGES: 'translations@load' } as const;

const languagesLoaded = createAction<TranslationsState['languages']>(Types.LOAD_LANGUAGES);

export default createReducer(initialState, (builder) =>
  builder.addCase(languagesLoaded, (_, { payload }) => ({ languages: payload, loading: false })),
);

/**
 * The list is dispatched up to twice: first the copy from storage, so that the options are there
 * while the request runs, then the fetched list, which also replaces the stored copy.
 */
export const syncLanguages = (): AppThunk<Promise<void>> => async (dispatch) => {
  try {
    const cached = await keyValueStorage.json<TranslationsState['languages']>(LANGUAGES_STORAGE);
    if (cached) dispatch(languagesLoaded(cached));
    const active = await CmsClient.fetchActiveLanguages();
    // Without a fetched list, the state and the storage keep what they had.
    if (!active) return;
    // The option without a key is stored along with the rest, so a cached list can be dispatched
    // as it is.
    const languages = [{ value: t('settings.cancel') }, ...active];
    dispatch(languagesLoaded(languages));
    await keyValueStorage.setJSON(LANGUAGES_STORAGE, languages);
  } catch (error) {
    // The error ends here, so the returned promise still resolves. If just the saving fails, the
    // fetched list is already in the state.
    logError('pe_sync_languages', error);
  }
};
