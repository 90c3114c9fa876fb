export default {
  appId: 'cn.chengyi.campus',
  appName: '澄翊智慧校园',
  webDir: 'dist',
  // Small print can be enlarged with two fingers, as in any browser.
  zoomEnabled: true,
  // Pictures of a service without a certificate, with which somebody tries the app.
  android: { allowMixedContent: process.env.VITE_SERVICE?.startsWith('http:') },
  // Requests go out natively: the service then needs no rules for foreign origins.
  plugins: { CapacitorHttp: { enabled: true } },
}
