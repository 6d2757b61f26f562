create sequence "key_KAKAOALPOS_5";
create sequence "key_KAKAOALTEMPLATE_5";
create sequence staged_recipient;
