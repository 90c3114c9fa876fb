declare const __APP_VERSION__: string

type Vant = typeof import('vant')

/** Vant's widgets are used by their tag (`<van-popup>`) and need no import. */
type VantTags = {
  [Name in keyof Vant as Vant[Name] extends { install: unknown } ? `Van${Name & string}` : never]: Vant[Name]
}

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  export interface GlobalComponents extends VantTags {}
}

export {}
