export default {
  appId: 'cn.chengyi.campus',
  appName: '澄翊智慧校园',
  webDir: 'dist',
  // Small print can be enlarged with two fingers, as in any browser.
  zoomEnabled: true,
  // Pictures of a service without a certificate, with which somebody tries the app.
  android: { allowMixedContent: process.env.VITE_SERVICE?.startsWith('http:') },
  plugins: {
    // Requests go out natively: the service then needs no rules for foreign origins.
    CapacitorHttp: { enabled: true },
    // Dark signs on light ground, also at night; above a page they go by its title. The hint keeps the
    // first page from jumping.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
}
