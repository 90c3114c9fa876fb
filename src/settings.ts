import { usualAnswerSeparator } from './common/agreed'

/**
 * What differs from one installation to the next. The build's environment (`VITE_…`) fills it in;
 * without it, everything points at the address that the app itself came from, where `npm start`
 * serves the local school.
 */
const given = import.meta.env as Record<string, string | undefined>

const here = location.origin
const service = given.VITE_SERVICE ?? here

export const settings = {
  /** Scheme, host and port of the school's service. */
  service,
  onlineServer: given.VITE_ONLINE_SERVER ?? service,
  testServer: given.VITE_TEST_SERVER ?? 'http://127.0.0.1:5173',
  /** Root of the pictures taken at the school gate. */
  gatePictures: given.VITE_GATE_PICTURES ?? `${service}/profile`,
  /** The demonstration account, whose face photo is chosen instead of taken. */
  testPhone: given.VITE_TEST_PHONE ?? '',
  privacyUrl: given.VITE_PRIVACY_URL ?? `${service}/documents/privacy.html`,
  agreementUrl: given.VITE_AGREEMENT_URL ?? `${service}/documents/agreement.html`,
  authorizationUrl: given.VITE_AUTHORIZATION_URL ?? '',
  /** Asked for after eight taps on the logo of the sign-in page, it opens the choice of the server. Empty: closed. */
  changeHostUrlCode: given.VITE_SERVER_CODE ?? '',
  customerServiceUrl: given.VITE_CUSTOMER_SERVICE_URL ?? '',
  appStoreLink: given.VITE_APP_STORE_LINK ?? '',
  marketPackageId: given.VITE_MARKET_PACKAGE_ID ?? '',
  miniProgram: given.VITE_MINI_PROGRAM ?? '',
  /** The app as WeChat knows it, and on iOS the link by which WeChat leads back to it. */
  wechat: { appId: given.VITE_WECHAT_APP_ID ?? '', universalLink: given.VITE_WECHAT_LINK },
  /** The service splits answers at the same text. */
  answerSeparator: given.VITE_ANSWER_SEPARATOR ?? usualAnswerSeparator,
  /** Nobody in these classes is asked for a face photo. */
  classesWithoutPhoto: [2597, 2598, 2599, 2600, 2601, 2602],
  /** The link of the menu that has a picture of its own. */
  featuredLink: 2036,
  /** What places are chosen on, and told by. Others than the local school's own town may want their name under the map. */
  map: {
    pictures: given.VITE_MAP_PICTURES ?? `${service}/schoolApp/images/map/{z}/{x}/{y}.svg`,
    attribution: given.VITE_MAP_ATTRIBUTION ?? '',
    /** Which coordinates pictures and addresses go by: GCJ02 or WGS84. */
    coordinates: given.VITE_MAP_COORDINATES ?? 'GCJ02',
    /** Answers with a record that holds the address of a point in this field, `result.address` for example. */
    addresses:
      given.VITE_MAP_ADDRESSES ??
      `${service}/schoolApp/v1/map/address?longitude={longitude}&latitude={latitude}`,
    addressField: given.VITE_MAP_ADDRESS_FIELD ?? 'data',
    /** Where the map opens when nobody knows better: longitude, latitude. */
    centre: given.VITE_MAP_CENTRE ?? '120.0850,30.2126',
  },
  /** Opens the preview edition of the mini-program. */
  debug: given.VITE_DEBUG === 'true',
}
