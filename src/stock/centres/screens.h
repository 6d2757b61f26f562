#pragma once

class ReportScreen;

// -- Centres
ReportScreen* ShowCenterJegoListForm();
ReportScreen* ShowCenterJajeSubalListForm();
ReportScreen* ShowCenterMaterialManagementForm();

// -- Head-office materials in the stores
ReportScreen* ShowStoreJegoListForm();
ReportScreen* ShowStoreJajeSubalListForm();
ReportScreen* ShowStoreJajeSuBulForm();
ReportScreen* ShowStoreGoodJegoForm();
ReportScreen* ShowStoreJajeManagementForm();
ReportScreen* ShowStoreJajeTransferForm();
ReportScreen* ShowErpPosEtcSaleForm();
ReportScreen* ShowStorePIRecipeProdForm();

// -- The monthly count
ReportScreen* ShowStoreSilsaJegoForm();
ReportScreen* ShowStoreSilsaJegoStateForm();
